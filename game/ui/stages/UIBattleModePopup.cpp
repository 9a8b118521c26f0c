#include "game/ui/stages/UIBattleModePopup.h"

#include "game/rules/Notices.h"
#include "game/rules/Tower.h"
#include "game/rules/UnLock.h"
#include "game/ui/common/Messages.h"
#include "game/ui/lobby/LobbyEntry.h"

using enum eBattleModeType;

/// By eBattleModeType.
static constexpr eScreen kModeScreens[] = { eScreen::CampaignStageListPopup, eScreen::DungeonChapterPopup,
	eScreen::DispositionDungeonPopup, eScreen::TacticsAnalysisPopup, eScreen::TowerPopup, eScreen::None };

static eScreen ScreenOf(eBattleModeType mode) { return kModeScreens[static_cast<size_t>(mode)]; }

static std::string GetLockText(const GameInfo& info, eBattleModeType mode)
{
	if (mode == ROGUELITE)
		return Text("UnLock_OpenCond_Lock");
	return mode == CAMPAIGN ? "" : GetContentLockText(info, EnumName(ScreenOf(mode)));
}

static bool HasNotice(const GameInfo& info, eBattleModeType mode)
{
	switch (mode)
	{
	case CAMPAIGN:
		return IsShowCampaignNotice(info, 0);
	case DUNGEON:
		return IsShowDungeonNotice(info, 0);
	case DISPOSITION:
		return IsShowDispositionNotice(info);
	case TACTICS_ANALYSIS:
		return IsShowTacticsAnalysisNotice(info);
	case TOWER:
	case ROGUELITE:
		break;
	}
	return false;
}

void UIBattleModeBtnUnit::SetUnit(eBattleModeType mode, const Marks& marks, std::function<void(eBattleModeType)> callback)
{
	_modeType = mode;
	_callback = std::move(callback);
	kLockObj->SetActive(!marks.lock.empty());
	kLockLabel->SetText(marks.lock);
	kNoticeObj->SetActive(marks.isNotice);
	if (kNewEffObj)
		kNewEffObj->SetActive(marks.isNewStage);
}

void UIBattleModeBtnUnit::OnClickModeBtn() { Notify(_callback, _modeType); }

/// Without a server the tower and the night outing never open. Then the third card of their row has it to itself.
void UIBattleModePopup::FitLastRow()
{
	constexpr int kThird = 272, kRow = 832;
	const bool isServed = !IsTowerUnserved(GameInfo::Instance());
	for (const eBattleModeType mode : { TOWER, ROGUELITE })
		kModeBtnList.at(static_cast<size_t>(mode))->SetActive(isServed);
	Object& third = kModeBtnList.at(static_cast<size_t>(TACTICS_ANALYSIS))->Owner();
	Widget& card = *third.Find<Widget>();
	const float left = third.LocalPosition().x - static_cast<float>(card.Width()) / 2;
	card.SetWidth(isServed ? kThird : kRow);
	third.SetLocalPosition({ left + static_cast<float>(card.Width()) / 2, third.LocalPosition().y, 0 });
}

void UIBattleModePopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	FitLastRow();
	for (size_t i = 0; i < kModeBtnList.size(); i++)
	{
		const auto mode = static_cast<eBattleModeType>(i);
		kModeBtnList[i]->SetUnit(mode,
			{ GetLockText(info, mode), HasNotice(info, mode), mode == CAMPAIGN && info.GameConfig.IsNewCampaign },
			[this](eBattleModeType tapped) { OnClickModeBtnCallback(tapped); });
	}
	for (size_t i = 0; i < kCampaignList.size(); i++)
		kCampaignList[i]->SetStageUnit(static_cast<int>(i) + 1);
	if (IsFromStart())
		kScrollView->ResetPosition();
}

void UIBattleModePopup::ReEnable()
{
	FComponent::ReEnable();
	Renewal();
}

void UIBattleModePopup::OnClickModeBtnCallback(eBattleModeType mode)
{
	const GameInfo& info = GameInfo::Instance();
	if (mode == ROGUELITE)
		ShowToast(Text("ReadyMsg"));
	else if (mode == TOWER)
		ShowTowerUI();
	else if (mode == CAMPAIGN || IsCheckContentOpen(info, EnumName(ScreenOf(mode)), true))
		Manager().ShowUI(ScreenOf(mode));
}
