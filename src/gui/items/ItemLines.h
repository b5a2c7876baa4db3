#pragma once

#include <string>

#include "data/ItemsNames.h"
#include "protocol/ItemsNames.h"

namespace Runtime {
class Text;
}

// What the cards of an item say alike.
namespace Korvath::GUI::Equipment::ItemLines {

std::string Rarity(const Resources::Items::Currency::CurrencyResource& item);  // its name in its colour
// "Damage: +12.5%"; empty for a property that nobody knows.
std::string Property(const Generated::Korvath::Model::ItemProperty& property);
float Percent(float thousandths);
std::string Number(float value);  // with one decimal at most
// In a frame of its own, which only what is special has.
void ShowSpecialEffect(const Resources::Items::Currency::CurrencyResource& item, Runtime::Text& effect,
                       Runtime::Text* title);

}  // namespace Korvath::GUI::Equipment::ItemLines
