#include "game/ui/common/skills/BuffIcons.h"

#include "game/ui/common/widgets/Fill.h"

static constexpr int kEndlessTurns = 9999;

std::string GetBuffIconTexture(eBuffType type) { return "Icon/BuffDebuff/" + EnumText(type) + ".png"; }

void UIBuffIcon::UpdateSlot(eBuffType type, int turn)
{
	if (kBuffIcon)
		kBuffIcon->SetTexture(LoadTexture(GetBuffIconTexture(type)));
	SetActive(kBuffTurnTx.Get(), turn < kEndlessTurns);
	if (kBuffTurnTx)
		kBuffTurnTx->SetText(std::to_string(turn));
}

void UIBuffIconBoss::UpdateSlot(eBuffType type, int turn)
{
	kBuffIconTex->SetTexture(LoadTexture(GetBuffIconTexture(type)));
	ShowText(kBuffTurnLb, turn < kEndlessTurns ? std::to_string(turn) : "");
	kBuffUnableObj->SetActive(turn >= kEndlessTurns);
}

void UIBuffUnit::UpdateSlot(eBuffType type)
{
	_buffType = type;
	kIconTex->SetTexture(LoadTexture(GetBuffIconTexture(type)));
}

void UIBuffUnit::OnClick_Btn()
{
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
	kBuffDesc->SetText(Text(EnumText(type) + "_Desc"));
}
