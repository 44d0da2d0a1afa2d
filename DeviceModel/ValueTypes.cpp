#include "DeviceModel/ValueTypes.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr struct {
    LONG code;
    const wchar_t* text;
} names[] = {
    {10, L"EUInt8"},       {11, L"EUInt16"},        {12, L"EUInt24"},       {13, L"EUInt32"},
    {14, L"EUInt40"},      {15, L"EUInt48"},        {16, L"EUInt56"},       {17, L"EUInt64"},
    {18, L"EInt8"},        {19, L"EInt16"},         {20, L"EInt24"},        {21, L"EInt32"},
    {22, L"EInt40"},       {23, L"EInt48"},         {24, L"EInt56"},        {25, L"EInt64"},
    {40, L"EIndex8"},      {41, L"EIndex16"},       {42, L"EIndex24"},      {43, L"EIndex32"},
    {50, L"EFloat"},       {51, L"EDouble"},        {60, L"EEnum8"},        {61, L"EEnum16"},
    {62, L"EEnum24"},      {63, L"EEnum32"},        {70, L"EBitEnum8"},     {71, L"EBitEnum16"},
    {72, L"EBitEnum24"},   {73, L"EBitEnum32"},     {80, L"EPackedAscii"},  {81, L"EAscii"},
    {82, L"EBitString"},   {83, L"EOctetString"},   {90, L"EDate"},         {91, L"ETime"},
    {92, L"ECustomDate"},  {100, L"EFFVisible"},    {101, L"EFFTimeValue"}, {102, L"EFFDateAndTime"},
    {103, L"EFFDuration"}, {104, L"EFFValueArray"}, {110, L"EBoolean"},
};

}  // namespace

std::wstring ValueTypeToText(LONG code) {
    const auto found = std::ranges::find(names, code, [](const auto& row) { return row.code; });
    return found == std::end(names) ? L"EUnknownValueType" : found->text;
}
