#pragma once
// What the collection can be filtered by. Each creature has one word of bits: one bit for its element, one for its
// rarity, and so on.
//
//   const std::uint64_t wanted = GetElementAsFilter(ElementType::Fire) | GetTeamBitAsFilter();
//   if (monster.FilterBits & wanted) ...

#include <cstdint>

#include "content/global.h"
#include "content/types/vocabulary.h"

namespace game::UtilityMethods {

constexpr std::uint64_t FilterBit(int place) {
    return std::uint64_t(1) << (unsigned(place) % 64);
}

constexpr std::uint64_t GetElementAsFilter(ElementType element) {
    return FilterBit(int(element));
}
constexpr std::uint64_t GetCategoryAsFilter(MonsterCategory category) {
    return FilterBit(Global::CategoryBitsStart + int(category));
}
constexpr std::uint64_t GetRarityAsFilter(ContentRarity rarity) {
    return FilterBit(Global::RarityBitsStart + int(rarity));
}
constexpr std::uint64_t GetClassAsFilter(MonsterClass monsterClass) {
    return FilterBit(Global::ClassBitsStart + int(monsterClass));
}
constexpr std::uint64_t GetGradeAsFilter(MonsterGrade grade) {
    return FilterBit(Global::GradeBitsStart + int(grade));
}
constexpr std::uint64_t GetNonConsumableBitAsFilter() {
    return FilterBit(Global::NonConsumableBit);
}
constexpr std::uint64_t GetTeamBitAsFilter() {  // set for creatures in a team for the story
    return FilterBit(Global::TeamBit);
}
constexpr std::uint64_t GetPvPTeamBitAsFilter() {  // set for creatures in a team for the arena
    return FilterBit(Global::PvPTeamBit);
}
constexpr std::uint64_t GetEnlistedBitAsFilter() {
    return FilterBit(Global::EnlistedBit);
}

constexpr bool IsFilterElement(std::uint64_t filterBits, ElementType element) {
    return filterBits & GetElementAsFilter(element);
}
constexpr bool IsFilterCategory(std::uint64_t filterBits, MonsterCategory category) {
    return filterBits & GetCategoryAsFilter(category);
}
constexpr bool IsFilterRarity(std::uint64_t filterBits, ContentRarity rarity) {
    return filterBits & GetRarityAsFilter(rarity);
}
constexpr bool IsFilterNonConsumable(std::uint64_t filterBits) {
    return filterBits & GetNonConsumableBitAsFilter();
}
constexpr bool IsFilterTeam(std::uint64_t filterBits) {
    return filterBits & GetTeamBitAsFilter();
}

}  // namespace game::UtilityMethods
