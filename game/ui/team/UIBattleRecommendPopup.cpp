/*
 * Shows a stage's advice as two lists of unit ids taken from the plan, one of single characters
 * and one of a team, and hands the owned part of that team to the callback from SetData. SetData
 * must come before InitComponent, which picks the tab and the big figure from the lists. Renewal
 * then fills the cards and the team rows and decides whether the button can be used.
 */
#include "game/ui/team/UIBattleRecommendPopup.h"

#include "game/rules/DeckEditing.h"
#include "game/rules/Pictures.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/widgets/Fill.h"

static constexpr int kCharTab = 0, kTeamTab = 1;

static void ShowInfo(const UnitRow& row)
{
	// Holds a reference to the table row, not a copy, so the row must last until the popup is
	// filled.
	FManager::Instance().ShowUI<UIUnitInfoPopup>([&row](UIUnitInfoPopup& popup) { popup.SetData_UnitTableData(row, 1); });
}

void UIRecommendUnitSlot::UpdateSlot(int unitTableId, std::string_view descKey)
{
	_row = GameInfo::Instance().GameTable->FindUnit(unitTableId);
	SetActive(_row != nullptr);
	if (!_row)
		return;
	ShowTexture(kFigureTex, GetUnitFullTexture(_row->Icon));
	kNameLabel->SetText(Text(_row->Name));
	kDescLabel->SetText(Text(descKey));
}

// Relies on the slot being hidden, and so not tapped, while _row is null.
void UIRecommendUnitSlot::OnClick_Card() { ShowInfo(*_row); }

void UIRecommendTeamUnit::SetUnit(int index, const UnitRow* row, UnitRef maxPowerUnit)
{
	SetActive(row != nullptr);
	if (!row)
		return;
	::SetActive(kNotHaveLabel, !maxPowerUnit);
	// Without an owned copy the card is drawn from the table row, with the row's rarity. A tap
	// explains the table row in both cases.
	if (maxPowerUnit)
		kCharSlot->UpdateSlot_UnitData(index, std::move(maxPowerUnit));
	else
		kCharSlot->UpdateSlot_TID(index, row->ID, 0, static_cast<int>(row->Rarity), 0);
	kCharSlot->SetCallBack([row](UICharListSlot&) { ShowInfo(*row); });
	kNameLabel->SetText(Text(row->Name));
}

void UIBattleRecommendPopup::OnAwake()
{
	kTab->EventCallBack = [this](int index, SelectEvent) {
		kCharRoot->SetActive(index == kCharTab);
		kTeamRoot->SetActive(index == kTeamTab);
		return true;
	};
}

void UIBattleRecommendPopup::SetData(PlanRef plan, SetTeam setTeam)
{
	_plan = std::move(plan);
	_recommendUnitTIDList = GetRecommendedIds(_plan->recommended, eRecType::Unit);
	_recommendTeamTIDList = GetRecommendedIds(_plan->recommended, eRecType::Team);
	_setTeam = std::move(setTeam);
}

void UIBattleRecommendPopup::InitComponent()
{
	const bool hasBoth = !_recommendUnitTIDList.empty() && !_recommendTeamTIDList.empty();
	kTab->Owner().SetActive(hasBoth);
	kCharRoot->SetLocalPosition(Vec3(0, hasBoth ? -56 : -28, 0));
	kTab->SetTab(_recommendUnitTIDList.empty() ? kTeamTab : kCharTab);
	const std::vector<int>& named = _recommendUnitTIDList.empty() ? _recommendTeamTIDList : _recommendUnitTIDList;
	const UnitRow* first = named.empty() ? nullptr : GameInfo::Instance().GameTable->FindUnit(named.front());
	ShowTexture(kFigureTex, first ? GetUnitFullTexture(first->Icon) : "");
}

void UIBattleRecommendPopup::Renewal()
{
	const GameInfo& info = GameInfo::Instance();
	FillRows(kRecommendUnitSlotList, _recommendUnitTIDList.size(), [this](UIRecommendUnitSlot& row, size_t i) {
		// Advice for characters is numbered from 1, so card 0 asks for number 1. The team's text
		// further down uses number 0.
		row.UpdateSlot(_recommendUnitTIDList[i], GetAdviceKey(*_plan, eRecType::Unit, i + 1));
	});
	ArrangeCards(static_cast<int>(std::min(_recommendUnitTIDList.size(), kRecommendUnitSlotList.size())));
	FillRows(kTeamUnitList, _recommendTeamTIDList.size(), [&](UIRecommendTeamUnit& member, size_t i) {
		const int id = _recommendTeamTIDList[i];
		member.SetUnit(static_cast<int>(i), info.GameTable->FindUnit(id), FindBestCopy(info.UnitList.Items(), id));
	});
	kTeamDescLabel->SetText(_recommendTeamTIDList.empty() ? "" : Text(GetAdviceKey(*_plan, eRecType::Team, 0)));
	kDescScroll->StopMomentum();
	kDescScroll->ResetPosition();
	if (kDescScroll->CanMoveVertically()) // else it stands in the middle
		kDescScroll->SetDragAmount(0, 0);
	// One owned member is enough. The question after the click tells whether the team is complete.
	kTeamSetBtn->SetEnabled(!OwnedTeam().empty());
}

void UIBattleRecommendPopup::OnFrame()
{
	constexpr float kNearTheEnd = 0.95f;
	kDescArrow->SetActive(kDescScroll->CanMoveVertically() && kDescScroll->DragAmount().y <= kNearTheEnd);
}

/// They share the window's width. A card alone would cut its pupil off if it took all of it.
void UIBattleRecommendPopup::ArrangeCards(int count)
{
	constexpr int kWidth = 1004, kGap = 8;
	// Three cards: 1012 / 3 - 8 = 329 wide, and 3 x 329 + 2 x 8 = 1003 fits into 1004. One card
	// gets the width it would have beside a second, 498.
	const int width = (kWidth + kGap) / std::max(count, 2) - kGap;
	for (int i = 0; i < count; i++)
	{
		Widget& card = *kRecommendUnitSlotList[static_cast<size_t>(i)]->Owner().Find<Widget>();
		card.SetSize(width, card.Height());
		// Centres the row on 0: three cards stand at -337, 0 and 337, two at -253 and 253.
		card.Owner().SetLocalPosition(Vec3(static_cast<float>((2 * i - count + 1) * (width + kGap) / 2), 0, 0));
	}
}

std::vector<UnitRef> UIBattleRecommendPopup::OwnedTeam() const
{
	std::vector<UnitRef> team;
	// Ids without an owned copy are skipped, so a result shorter than the id list means an
	// incomplete team.
	for (const int id : _recommendTeamTIDList)
		if (UnitRef best = FindBestCopy(GameInfo::Instance().UnitList.Items(), id))
			team.push_back(std::move(best));
	return team;
}

void UIBattleRecommendPopup::OnClick_SetTeam()
{
	// Taken before the question and captured by value, so the team asked about is the one that is
	// set.
	const std::vector<UnitRef> team = OwnedTeam();
	const bool isComplete = team.size() == _recommendTeamTIDList.size();
	AskConfirm(Text("NoticeTitle"),
		Text(isComplete ? "StageRecPick_TeamSet_FormationConfirm" : "StageRecPick_TeamSet_NotOwnedChar"),
		[self = Ref<UIBattleRecommendPopup>(this), team] {
			if (!self)
				return;
			Notify(self->_setTeam, team);
			self->CloseUI();
		});
}
