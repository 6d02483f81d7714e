// Shows triangles that code has made.
#pragma once

#include "engine/drawing/renderer.h"

namespace engine {

struct Mesh {
    std::vector<Vertex> vertices;
    std::vector<int> indices;  // three vertices for each triangle

    Rect Bounds() const;
};

class MeshRenderer : public Renderer {
public:
    static void Describe(ComponentClass& type);

    // A mesh may be shared between renderers, and is replaced as a whole.
    const std::shared_ptr<const Mesh>& mesh() const { return m_mesh; }
    void SetMesh(std::shared_ptr<const Mesh> mesh);
    void SetMesh(Mesh mesh) { SetMesh(std::make_shared<const Mesh>(std::move(mesh))); }

    void Draw(Canvas& canvas) override;
    Rect Bounds() const override { return m_bounds; }

private:
    std::shared_ptr<const Mesh> m_mesh;
    Rect m_bounds;
};

}  // namespace engine
