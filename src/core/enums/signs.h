// Comparing and calculating signs, as event scripts and missions carry them.
#pragma once

#include "core/enum.h"

namespace EnumData {

ENUM(basic, FALSE, TRUE)
ENUM(CompareSign, GREATER_THAN_OR_EQUAL_TO, LESS_THAN, EQUAL, GREATER_THAN, LESS_THAN_OR_EQUAL_TO, NOT_EQUAL)
ENUM_DESCRIPTIONS(CompareSign, ">=", "<", "=", ">", "<=", "!=")
ENUM(CalculatingSign, EQUAL, PLUS, MINUS)
ENUM_DESCRIPTIONS(CalculatingSign, "=", "+", "-")
ENUM(ArithmeticOperations, Addition, Subtraction, Multiplication, Division)
ENUM_DESCRIPTIONS(ArithmeticOperations, "덧셈", "뺄셈", "곱셈", "나눗셈")
ENUM(ChangingState, DECREASE, NORMAL, INCREASE, NOTHING, TOTAL_COUNT)
ENUM_DESCRIPTIONS(ChangingState, "하락", "정상", "상승", "없음", "[!!지정불가!!]")

// Scripts know the first three signs of each kind; any greater number is read as the first.
constexpr CompareSign GetCompareSignFromScript(int v) { return v <= 2 ? CompareSign(v) : CompareSign{}; }
constexpr CalculatingSign GetCalculatingSignFromScript(int v) {
    return v <= 2 ? CalculatingSign(v) : CalculatingSign{};
}

// An unknown sign never holds.
template <class T>
constexpr bool CheckCompare(const T& left, const T& right, CompareSign sign) {
    switch (sign) {
        case CompareSign::GREATER_THAN_OR_EQUAL_TO:
            return left >= right;
        case CompareSign::LESS_THAN:
            return left < right;
        case CompareSign::EQUAL:
            return left == right;
        case CompareSign::GREATER_THAN:
            return left > right;
        case CompareSign::LESS_THAN_OR_EQUAL_TO:
            return left <= right;
        case CompareSign::NOT_EQUAL:
            return left != right;
    }
    return false;
}

}  // namespace EnumData
