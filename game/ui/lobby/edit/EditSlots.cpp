/*
 * Fills the rows of the lobby edit popup and passes taps to the owner through the callback given
 * at each UpdateSlot. The theme row decides by the state of its lock and selection objects whether
 * to call it. The number row also follows a 3D object, and is placed anew each late frame.
 */
#include "game/ui/lobby/edit/EditSlots.h"

#include "engine/render/Camera.h"
#include "game/base/Formats.h"
#include "game/core/ObjectTools.h"
#include "game/rules/Pictures.h"
#include "game/rules/UnLock.h"
#include "game/ui/common/Messages.h"

void UILobbyThemaListSlot::UpdateSlot(const LobbyThemeRow& row, bool isInUse, std::function<void()> chosen)
{
	// Kept by address for the tap, so the table row must outlive this use.
	_tableData = &row;
	_callBack = std::move(chosen);
	kBGTex->SetPath(GetLobbyThemaBGTexture(row.Icon));
	kNameLabel->SetKey(row.Name);
	kUnitCountLabel->SetText(ToCount(row.MaxNum));
	kLockObj->SetActive(!IsCheckUnLock(GameInfo::Instance(), row.UnLockType, row.UnLockValue));
	kSelectObj->SetActive(isInUse);
	kGyroSpr->SetActive(row.UseGyro == 1);
}

void UILobbyThemaListSlot::OnClick_Slot()
{
	const GameInfo& info = GameInfo::Instance();
	// A lock comes before everything else. The callback is run from a copy, because the owner's
	// redraw may assign _callBack during the call.
	if (kLockObj->IsActiveSelf())
		ShowToast(GetUnLockString(info, _tableData->UnLockType, _tableData->UnLockValue, true));
	else if (const auto chosen = _callBack; !kSelectObj->IsActiveSelf())
		chosen();
}

void UIChoiceSlot::OnClick_Slot()
{
	if (const auto chosen = _callBack) // a copy: the owner fills this row anew
		chosen();
}

void UILobbyThemaCharSlot::UpdateSlot(const UnitRow* row, std::function<void()> chosen)
{
	_callBack = std::move(chosen);
	if (row)
		kUnitTex->SetPath(GetUnitIconTexture(row));
	::SetActive(kUnitTex, row != nullptr);
	// Callers set the number and selection after UpdateSlot, or they are lost here.
	SetNumber(false, 0);
	SetSelectSpr(false);
}

void UILobbyThemaCharSlot::SetNumber(bool isActive, int num)
{
	kNumberObj->SetActive(isActive);
	// Two digits at least: 3 becomes 03.
	kNumberLabel->SetText(Format("{0:D2}", num));
}

void UILobbyEditCharNumSlot::UpdateSlot(int index, bool isSelect, Object& anchor, float deltaY, std::function<void()> chosen)
{
	static const Color kSelected{ 1, 0.92156863f, 0.015686275f, 1 }, kOther{ 1, 1, 1, 0.6f };
	_callBack = std::move(chosen);
	_anchor = anchor;
	_deltaY = deltaY;
	kNumLabel->SetText(Format("{0:D2}", index + 1));
	kNumLabel->SetColor(isSelect ? kSelected : kOther);
	// Places the number at once, not only at the next late frame.
	OnLateFrame();
}

void UILobbyEditCharNumSlot::OnLateFrame()
{
	// Without a main camera or an anchor the number stays where it was.
	if (const Camera* camera = Camera::FindMain(GetWorld()); camera && _anchor)
		Owner().SetPosition(GetUIPosFrom3DPos(*camera, Owner().Layer(), _anchor->Position() + kUp * _deltaY));
}

void UILobbyEditAnimSlot::UpdateSlot(eAnimation animName, bool isSelect, std::function<void()> chosen)
{
	_callBack = std::move(chosen);
	kAnimSpr->SetSprite(isSelect ? "card_selected" : "card");
	kAnimLabel->SetKey("AniName_" + EnumText(animName));
}
