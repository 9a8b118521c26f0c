/*
 * Sets widgets from plain data and hides those left without content, and asks the Arrangement on a
 * row's parent for a new layout.
 */
#include "game/ui/common/widgets/Fill.h"

#include "game/base/Application.h"
#include "game/services/ResourceMgr.h"

void ShowTexture(Picture* picture, std::string_view address)
{
	if (!picture)
		return;
	picture->SetTexture(LoadTexture(address));
	SetActive(picture, picture->GetTexture() != nullptr);
}

void ShowSprite(Sprite* sprite, std::string_view name)
{
	if (sprite)
		sprite->SetSprite(name);
	SetActive(sprite, !name.empty());
}

void ShowText(Label* label, std::string_view text)
{
	if (label)
		label->SetText(text);
	SetActive(label, !text.empty());
}

void ShowRarity(Widget& plate, Label& name, eRarityType rarity)
{
	const auto& colors = GameInfo::Instance().GameConfig.UnitRarityTypeColor;
	// Rarities count from 1 here. A 0 wraps to the largest size_t, so it fails the range check
	// like a value past the table, and the name goes blank.
	const auto place = static_cast<size_t>(rarity) - 1;
	const bool isKnown = place < colors.size();
	plate.SetColor(isKnown ? colors[place] : Color{});
	name.SetText(isKnown ? Text(EnumText(rarity)) : "");
}

void RepositionAround(const Component& row)
{
	const Object* parent = row.Owner().Parent();
	if (Arrangement* arrangement = parent ? parent->Find<Arrangement>() : nullptr)
		arrangement->RepositionLater();
}
