/*
 * Turns a buff type into its icon, name and description; a tap on an icon passes its type to the
 * popup.
 */
#include "game/ui/common/skills/BuffIcons.h"

#include "game/ui/common/widgets/Fill.h"

void UIBuffUnit::UpdateSlot(eBuffType type)
{
	_buffType = type;
	kIconTex->SetTexture(LoadTexture(GetBuffIconTexture(type)));
}

void UIBuffUnit::OnClick_Btn()
{
	// The type is copied into the lambda, so a later change of this icon doesn't affect the popup.
	FManager::Instance().ShowUI<UIBuffInfoPopup>([type = _buffType](UIBuffInfoPopup& popup) { popup.SetData(type); });
}

void ShowBuffs(const std::vector<UIBuffUnit*>& icons, std::span<const eBuffType> buffs)
{
	FillRows(icons, buffs.size(), [buffs](UIBuffUnit& icon, size_t i) { icon.UpdateSlot(buffs[i]); });
}

void UIBuffInfoListSlot::UpdateSlot(eBuffType type)
{
	ShowTexture(kBuffTexture, GetBuffIconTexture(type));
	kBuffName->SetText(Text(EnumText(type)));
	// The description's key is the name's key with _Desc added.
	kBuffDesc->SetText(Text(EnumText(type) + "_Desc"));
}
