/*
 * Picks the popup that explains a reward, and leads from a place to its screen. ShowRewardInfo
 * gets the screen from the rules and hands the matching popup its data. OffersUse and OffersPlaces
 * tell such a popup what it can offer, judged by the screen beneath it. A tap on a
 * UIPlaceQuickMoveSlot runs the callback it was given, through which UIItemInfoPopup reaches
 * MoveToPlace.
 */
#include "game/ui/common/info/RewardInfo.h"

#include "game/rules/Rewards.h"
#include "game/ui/common/info/CoreInfoPopups.h"
#include "game/ui/common/info/ItemInfoPopups.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/info/UIWeaponInfoPopup.h"
#include "game/ui/common/rewards/UIRewardListPopup.h"
#include "game/ui/lobby/LobbyUIManager.h"
#include "game/ui/stages/CampaignPopups.h"
#include "game/ui/stages/DispositionPopups.h"
#include "game/ui/stages/DungeonPopups.h"

template <class T, class Init>
static TaskHandle Show(Init init)
{
	return FManager::Instance().ShowUI<T>(std::move(init));
}

bool OffersUse(const FComponent& popup)
{
	const FComponent* below = FManager::Instance().GetLastActiveUI(&popup);
	// With no screen below, nothing is offered.
	return below && IsShowInfoPopupBottomUI(below->Screen());
}

bool OffersPlaces(const FComponent& popup)
{
	const FComponent* below = FManager::Instance().GetLastActiveUI(&popup);
	const eScreen screen = below ? below->Screen() : eScreen{};
	// These two screens get the way to the places even where OffersUse refuses the buttons.
	return OffersUse(popup) || screen == eScreen::BookUnitDetailPopup || screen == eScreen::RecruitPopup; // of a missing pupil
}

TaskHandle ShowRewardInfo(const RewardData& reward)
{
	const GameInfo& info = GameInfo::Instance();
	const eScreen screen = GetRewardInfoScreen(info, reward);
	switch (screen)
	{
	case eScreen::None:
		return {};
	case eScreen::ItemSimpleInfoPopup:
		// An aoValue of 0 keeps an account option's own value.
		return Show<UIItemSimpleInfoPopup>([=](UIItemSimpleInfoPopup& popup) { popup.SetData(reward.Type, reward.Index, 0); });
	case eScreen::ItemInfoPopup:
		return Show<UIItemInfoPopup>([=](UIItemInfoPopup& popup) { popup.SetData(reward.Type, reward.Index); });
	case eScreen::RewardListPopup:
		return Show<UIRewardListPopup>([=](UIRewardListPopup& popup) { popup.SetRandomTableData(reward); });
	case eScreen::UnitInfoPopup:
		// An owned unit is shown as it is. Otherwise its table row is shown at the level in Value
		// but at least 1, so 0 becomes 1 and 30 stays 30.
		if (const UnitRef owned = info.GetUnitData(reward.UID))
			return Show<UIUnitInfoPopup>([=](UIUnitInfoPopup& popup) { popup.SetData_Unit(owned); });
		// The row is dereferenced when the popup is set up, so Index has to name a unit.
		return Show<UIUnitInfoPopup>([row = info.GameTable->FindUnit(reward.Index), level = std::max(reward.Value, 1)](
										 UIUnitInfoPopup& popup) { popup.SetData_UnitTableData(*row, level); });
	case eScreen::CoreCreateInfoPopup:
		return Show<UICoreCreateInfoPopup>(
			[row = info.GameTable->FindArtifactsCreate(reward.Index)](UICoreCreateInfoPopup& popup) { popup.SetData(*row); });
	case eScreen::CoreInfoPopup:
		// An owned artifact is found by its UID, and Index plays no part.
		return Show<UICoreInfoPopup>([core = info.GetArtifactData(reward.UID)](UICoreInfoPopup& popup) { popup.SetData(core); });
	case eScreen::WeaponInfoPopup:
		return Show<UIWeaponInfoPopup>(
			[row = info.GameTable->FindUnitWeapon(reward.Index)](UIWeaponInfoPopup& popup) { popup.SetData(*row); });
	default:
		// A screen that GetRewardInfoScreen newly returns needs its own case above, or it ends
		// here with nothing shown.
		Log::Error("The screen '" + EnumText(screen) + "' explains no reward.");
		return {};
	}
}

static Task OpenLesson(Ref<LobbyUIManager> lobby, int stage, bool isOneLesson)
{
	// A local of the coroutine, so it lives on while the list opens.
	const auto choose = [stage](UICampaignStageListPopup& list) { list.SetData(stage); };
	co_await lobby->ShowUI<UICampaignStageListPopup>(choose);
	// With several lessons the player chooses from the list. A single one goes on to its
	// preparation once the list is open.
	if (isOneLesson)
		co_await PrepareStage(stage);
}

template <class Overview>
static Task OpenChapter(Ref<LobbyUIManager> lobby, const StageChapterRow& chapter)
{
	// The chapter is held by reference across this wait, so it must be a row that outlives the
	// task.
	co_await lobby->ShowUI<Overview>();
	// Looked up after the wait and checked, as the overview need not be active by then.
	if (Overview* overview = lobby->GetActiveUI<Overview>())
		overview->OpenChapter(chapter);
}

void MoveToPlace(const AcquisitionPlace& place, std::string_view preset)
{
	LobbyUIManager* lobby = LobbyUIManager::Instance();
	// Without a lobby the move is dropped silently.
	if (!lobby)
		return;
	// A lesson goes before a chapter, and just two overviews can open at a chapter. Everything
	// else goes by Value1, and only there does a preset replace Value2.
	if (place.lesson)
		lobby->StartTask(OpenLesson(*lobby, place.lesson->ID, place.isOneLesson));
	else if (place.chapter && place.row->Value1 == eScreen::DungeonChapterPopup)
		lobby->StartTask(OpenChapter<UIDungeonChapterPopup>(*lobby, *place.chapter));
	else if (place.chapter && place.row->Value1 == eScreen::DispositionDungeonPopup)
		lobby->StartTask(OpenChapter<UIDispositionDungeonPopup>(*lobby, *place.chapter));
	else
		lobby->DirectMoveUI(place.row->Value1, preset.empty() ? place.row->Value2.View() : preset);
}

void UIPlaceQuickMoveSlot::UpdateSlot(
	AcquisitionPlace place, bool isAcquisition, std::function<void(const AcquisitionPlace&)> callback)
{
	_place = std::move(place);
	// A row that leads nowhere drops the callback and has its button disabled, so it only names
	// the place.
	_callBack = isAcquisition ? std::move(callback) : nullptr;
	kPlaceName->SetText(_place.name);
	kAcquisitionObj->SetActive(isAcquisition);
	kPlateObj->SetActive(isAcquisition);
	Owner().Find<Button>()->SetEnabled(isAcquisition);
}

// Builds on the name that UpdateSlot stored. The next UpdateSlot puts the plain name back.
void UIPlaceQuickMoveSlot::ShowNotToday() { kPlaceName->SetText(Text("ItemInfo_NotToday", _place.name)); }

void UIPlaceQuickMoveSlot::OnClick_MoveBtn()
{
	// Without a row, or with the place closed, the tap goes no further.
	if (_place.row && IsPlaceOpen(GameInfo::Instance(), _place, true))
		Notify(_callBack, _place);
}
