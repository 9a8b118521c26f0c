/*
 * Shows one unit of the book at a time with its profile, weapons, reward for the maximum level and
 * a model on the unit stage. Open finds the row and passes on the list that the arrows turn
 * through; _pages holds the unit shown, and the button handlers read it from there. Renewal fills
 * the texts each time but loads the model only when it runs from the start, so a plain refresh
 * keeps the model and the scroll place. WaitShowCheck sets the stage up and CloseUI destroys the
 * unit on it.
 */
#include "game/state/BookData.h"
#include "game/ui/book/BookDetailPopups.h"

#include "game/base/Application.h"
#include "game/requests/UnitRequests.h"
#include "game/rules/BattlePlan.h"
#include "game/rules/BookLists.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/Stages.h"
#include "game/rules/SummonRules.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/book/UIBookPopup.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/info/UIWeaponInfoPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/slots/UnitSlots.h"
#include "game/ui/summon/UIRecruitPopup.h"
#include "game/ui/unit/UIUnitViewPopup.h"

// The ids move into the callback, because the player answers after this function has returned.
void AskForSkillPreview(const std::string& question, std::vector<int> unitIds)
{
	AskConfirm(
		Text("NoticeTitle"), question, [unitIds = std::move(unitIds)] { GoToSkillPreview(GameInfo::Instance(), unitIds); });
}

TaskHandle UIBookUnitDetailPopup::Open(int unitId, std::vector<const UnitRow*> units)
{
	// An id without a table row opens nothing and returns an empty handle.
	const UnitRow* unit = GameInfo::Instance().GameTable->FindUnit(unitId);
	if (!unit)
		return {};
	// The callback owns the list but holds just a pointer to the row, so the table must keep its
	// rows in place until the popup is set up.
	return FManager::Instance().ShowUI<UIBookUnitDetailPopup>(
		[unit, units = std::move(units)](UIBookUnitDetailPopup& popup) { popup.SetData(*unit, units); });
}

void UIBookUnitDetailPopup::OnAwake()
{
	kWeaponFList->Connect([this] { return _weaponList.size(); },
		[this](UIUnitWeaponListSlot& row, int index) {
			const UnitWeaponRow* weapon = _weaponList[static_cast<size_t>(index)];
			// A weapon that is not in the player's book gets a lock. The tap captures the row's
			// pointer instead of the index, so it still means the same weapon after _weaponList
			// has been filled again.
			row.UpdateSlot(index, weapon, { .isLock = !GameInfo::Instance().CheckBook(eREWARDTYPE::UNITWEAPON, weapon->ID) },
				[this, weapon](int) { OpenWeapon(*weapon); });
		});
}

Task UIBookUnitDetailPopup::WaitShowCheck()
{
	UnitStage().Init(*kLobbyUnit);
	co_return;
}

void UIBookUnitDetailPopup::ReEnable()
{
	// The base class goes first; then the stage is pointed at this popup's unit again, since a
	// screen above may have used it.
	FComponent::ReEnable();
	UnitStage().ReEnableUnit(*kLobbyUnit);
	UnitStage().RefreshController();
}

void UIBookUnitDetailPopup::CloseUI()
{
	// First: the screen below may take the stage over as this one closes.
	UnitStage().DestroyUnit(*kLobbyUnit);
	FComponent::CloseUI();
}

void UIBookUnitDetailPopup::OnFrame()
{
	// Hidden when the text fits, and also once the scroll amount passes 0.95: at 0.9 the arrow
	// shows, at 0.96 the end counts as reached.
	kStoryScrollViewArrow->SetActive(kStoryScrollView->CanMoveVertically() && kStoryScrollView->DragAmount().y <= 0.95f);
}

void UIBookUnitDetailPopup::Renewal()
{
	const UnitRow& unit = _pages.Shown();
	ShowProfile(unit);
	ShowMaxLevelReward(unit);
	// Must be filled before the refresh below, because the list's lambdas read size and rows from
	// it.
	_weaponList =
		GameInfo::Instance().GameTable->FindAllUnitWeapon([&unit](const UnitWeaponRow& row) { return row.UnitID == unit.ID; });
	Refresh(*kWeaponFList);
	kWeaponNoneLabel->SetActive(_weaponList.empty());
	kArrowLeft->SetActive(_pages.Count() > 1);
	kArrowRight->SetActive(_pages.Count() > 1);
	// What follows belongs to a unit newly put on show; a plain renewal would otherwise restart
	// the model and lose the reading place.
	if (!IsFromStart())
		return;
	std::erase(GameInfo::Notes().NewBookUnitList, unit.ID); // also whoever was reached by the arrows
	kStoryScrollView->ResetPosition();
	// OnClick_UnitViewPopup and the callback given to the weapon popup switch this object off, so
	// it is switched on again before the model is set.
	kLobbyUnit->SetActive(true);
	UnitStage().InitLobbyUnit(*kLobbyUnit, unit, { .light = LightStatus::Book });
}

void UIBookUnitDetailPopup::ShowProfile(const UnitRow& unit)
{
	kNameLabel->SetText(Text(unit.Name));
	kRareUnit->UpdateSlot(static_cast<int>(unit.Rarity), 0, false);
	ShowRarity(*kRareSpr, *kRareLabel, unit.Rarity);
	kUnitAttributeSpr->SetSprite(GetUnitAttributeTypeSprName_Slot(static_cast<int>(unit.AttributeType)));
	kUnitAttributeLabel->SetText(Text(EnumText(unit.AttributeType)));
	kDispositionSpr->SetSprite(GetUnitDispositionSprName_Slot(static_cast<int>(unit.Disposition)));
	kDispositionLabel->SetText(Text(EnumText(unit.Disposition)));
	kClassSpr->SetSprite(GetUnitClassTypeSprName(unit.ClassType));
	kClassLabel->SetText(Text(EnumText(unit.ClassType)));
	kDescText->SetText(Text(unit.Desc));
	const GameInfo& info = GameInfo::Instance();
	const bool isMissing = !FindBestCopy(info.UnitList.Items(), unit.ID);
	// Readiness to join is tested before ownership. OnClick_UnitDetailPopup makes the same first
	// test, so the label and what the button opens have to change together.
	kDetailLabel->SetText(Text(IsReadyToJoin(info, unit) ? "ItemInfo_Recruit"
			: isMissing                                  ? "ItemInfo_Places"
														 : "UI_Stats")); // both stand on the pupil's card
}

void UIBookUnitDetailPopup::ShowMaxLevelReward(const UnitRow& unit)
{
	const GameInfo& info = GameInfo::Instance();
	const UnitMaxLvData* reward = FindMaxLevelReward(info, unit.ID);
	// A unit without such a reward hides the whole block, and the rest is skipped.
	kLvMaxObj->SetActive(reward != nullptr);
	if (!reward)
		return;
	const UnitMaxLvData::eState state = reward->State(info);
	kLvMaxRewardSlot->UpdateSlot(
		0, reward->TableData->RewardType, reward->TableData->RewardIndex, reward->TableData->RewardValue);
	if (state == UnitMaxLvData::CanGetReward)
		kLvMaxRewardSlot->SetCallBack([this](UIItemListSlot&) { StartTask(TakeMaxLevelReward()); });
	kLvMaxEffectObj->SetActive(state == UnitMaxLvData::CanGetReward);
	kLvMaxCheckObj->SetActive(state == UnitMaxLvData::Taken);
	// Text and colour follow different tests: NotYet gives the "need" text in white, CanGetReward
	// the "ready" text in E7D183, and Taken the "need" text in E7D183.
	for (Label* label : kLvMaxNeedList)
	{
		label->SetText(Text(state == UnitMaxLvData::CanGetReward ? "Book_MaxRewardReady" : "Book_MaxRewardNeed"));
		label->SetColor(GetHexColor(state == UnitMaxLvData::NotYet ? "FFFFFF" : "E7D183"));
	}
	kLvMaxClassLabel->SetText(GetBookUnitClassName(info, unit.ClassType));
	kLvMaxClassSpr->SetSprite(GetBookUnitClassTypeSprName(static_cast<int>(unit.ClassType)));
}

Task UIBookUnitDetailPopup::TakeMaxLevelReward()
{
	// The request needs the UID of a copy the player owns, not the table ID, so the copy is looked
	// up at the moment of the tap. Without one nothing is sent.
	const UnitRef unit = FindMaxLevelUnit(GameInfo::Instance(), _pages.Shown().ID);
	if (!unit)
		co_return;
	// Held until the coroutine ends, on a failed reply too, so a second tap cannot send the
	// request again while the first is on its way.
	const auto block = CommonUIManager::Instance().HoldBlock();
	const Request request = Send_ReqUnitMaxLvRwd({ unit->UnitUID });
	const Reply reply = co_await request;
	if (!reply)
		co_return;
	Manager().ShowUI(eScreen::RewardGetPopup);
}

void UIBookUnitDetailPopup::OpenWeapon(const UnitWeaponRow& weapon)
{
	// The weapon popup keeps this callback, so the model is held by a Ref that is tested when the
	// callback runs, in case this popup has gone by then.
	const auto hideModel = [stage = Ref<LobbyUnitController>(kLobbyUnit)] {
		if (stage)
			stage->SetActive(false);
	};
	Manager().ShowUI<UIWeaponInfoPopup>([row = &weapon, hideModel](UIWeaponInfoPopup& popup) { popup.SetData(*row, hideModel); });
}

void UIBookUnitDetailPopup::OnClick_Turn(int step)
{
	// The page turns first, because the renewal reads the unit from _pages.Shown().
	_pages.Turn(step);
	RenewalFromStart();
	PlayAnimtion("TAP_BookUnitDetailPopup");
}

void UIBookUnitDetailPopup::OnClick_UnitViewPopup()
{
	const GameInfo& info = GameInfo::Instance();
	const UnitRow* shown = &_pages.Shown();
	// A copy, so that dropping the units missing from the book does not shorten what the arrows
	// turn through.
	std::vector<const UnitRow*> known = _pages.Rows();
	std::erase_if(known, [&info](const UnitRow* unit) { return !info.CheckBook(eREWARDTYPE::UNIT, unit->ID); });
	// The position within the filtered list: of A, B and C with B unknown, C starts at 1, not 2. A
	// result equal to known.size() means that the shown unit is itself unknown.
	const auto start = static_cast<size_t>(std::ranges::find(known, shown) - known.begin());
	if (start == known.size())
	{
		if (!Application::Instance().IsReview)
			return ShowToast(Text("OnAck_BookCharacterView"));
		// The unit lands at the old size of the list, which is the value start already has, so
		// start now points at it.
		known.push_back(shown);
	}
	// Brings this popup to the unit the viewer names: pages first, then the stage, then a renewal
	// that loads the model. The Ref covers the case that the popup was closed meanwhile.
	const auto follow = [self = Ref<UIBookUnitDetailPopup>(this)](int unitId) {
		if (!self)
			return;
		self->_pages.TurnTo(unitId);
		UnitStage().ReEnableUnit(*self->kLobbyUnit);
		self->RenewalFromStart();
	};
	// This popup's model makes way for the viewer; the renewal in follow switches it on again.
	kLobbyUnit->SetActive(false);
	Manager().ShowUI<UIUnitViewPopup>([=](UIUnitViewPopup& viewer) { viewer.SetData(static_cast<int>(start), known, follow); });
}

void UIBookUnitDetailPopup::OnClick_UnitDetailPopup()
{
	if (const UnitRow& unit = _pages.Shown(); IsReadyToJoin(GameInfo::Instance(), unit))
	{
		Manager().ShowUI<UIRecruitPopup>([id = unit.ID](UIRecruitPopup& recruits) { recruits.SetData(id); });
		return;
	}
	// Reached also for a unit the player does not own, which is why the popup gets the table row
	// and not an owned copy.
	Manager().ShowUI<UIUnitInfoPopup>(
		[unit = &_pages.Shown()](UIUnitInfoPopup& popup) { popup.SetData_UnitTableData(*unit, 1); });
}

void UIBookUnitDetailPopup::OnClick_LvMaxInfo() { UIBookMaxBonusPopup::Open(_pages.Shown().ClassType); }

void UIBookUnitDetailPopup::OnClick_GoToPreView()
{
	AskForSkillPreview(Text("Book_SkillPreviewDesc", Text(_pages.Shown().Name)), { _pages.Shown().ID });
}
