// References that answer none once their object is gone.
#pragma once

#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <type_traits>
#include <utility>

namespace engine {

// Using a reference whose object is gone is an error that ends the call, not the process.
class GoneError : public std::logic_error {
public:
    GoneError() : std::logic_error("the object is gone") {}
};

// Base of everything that a Ref can point to: scene objects, components and whatever else others hold on to.
class Living {
public:
    Living() = default;
    Living(const Living&) {}
    Living& operator=(const Living&) { return *this; }

    // Shared between an object and its references; `alive` turns false when the object goes.
    struct Life {
        std::uint32_t holders = 1;
        bool alive = true;
    };

protected:
    ~Living() { EmptyRefs(); }

    // Every Ref to this object answers none from now on.
    void EmptyRefs() {
        m_gone = true;
        if (!m_life) return;
        m_life->alive = false;
        Release(std::exchange(m_life, nullptr));
    }

private:
    template <class T>
    friend class Ref;
    friend class AnyRef;

    Life* Share() const {
        if (m_gone) return nullptr;
        if (!m_life) m_life = new Life;
        ++m_life->holders;
        return m_life;
    }
    static void Release(Life* life) {
        if (life && --life->holders == 0) delete life;
    }

    mutable Life* m_life = nullptr;
    bool m_gone = false;
};

// The untyped half of a reference: whether its object still lives.
class AnyRef {
public:
    AnyRef() = default;
    AnyRef(const Living* target) : m_life(target ? target->Share() : nullptr) {}
    AnyRef(const AnyRef& other) : m_life(other.m_life) {
        if (m_life) ++m_life->holders;
    }
    AnyRef(AnyRef&& other) noexcept : m_life(std::exchange(other.m_life, nullptr)) {}
    AnyRef& operator=(AnyRef other) noexcept {
        std::swap(m_life, other.m_life);
        return *this;
    }
    ~AnyRef() { Living::Release(m_life); }

    bool IsAlive() const { return m_life && m_life->alive; }
    bool WasSet() const { return m_life != nullptr; }

private:
    Living::Life* m_life = nullptr;
};

// Points to a Living object without owning it. Tests false and compares equal to nullptr once it is gone.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : m_life(target), m_target(target) {}
    template <class U>
    requires std::convertible_to<U*, T*> Ref(const Ref<U>& other)
        : m_life(other.m_life), m_target(other.m_target) {}

    T* get() const { return m_life.IsAlive() ? m_target : nullptr; }
    operator T*() const { return get(); }
    T* operator->() const {
        if (T* target = get()) return target;
        throw GoneError();
    }
    T& operator*() const { return *operator->(); }

private:
    template <class U>
    friend class Ref;

    AnyRef m_life;
    T* m_target = nullptr;
};

}  // namespace engine
