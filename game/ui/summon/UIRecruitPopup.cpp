/*
 * Lists the units whose pieces can be collected, shows the selected one with its model and trades
 * enough pieces for it. Renewal rebuilds _filteredDataList from GameInfo and falls back to the
 * first entry if _selectId is not in it, so the id is what carries the selection from one rebuild
 * to the next. Taps on a row or on the filter change this state and call RenewalFromStart. Recruit
 * sends the request, plays the introduction and then moves on to the next unit that is ready.
 */
#include "game/ui/summon/UIRecruitPopup.h"

#include "game/requests/LobbyChecks.h"
#include "game/requests/PortalRequests.h"
#include "game/rules/BattlePlan.h"
#include "game/rules/Goods.h"
#include "game/rules/Names.h"
#include "game/rules/Pictures.h"
#include "game/rules/SummonRules.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/info/UIUnitInfoPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/summon/GachaPlays.h"
#include "game/ui/summon/RarityUnits.h"

static int NeededPieces() { return GameInfo::Instance().GameConfig.PortalFragmentReqCnt; }

void UIRecruitUnitListSlot::UpdateSlot(const RecruitUnitData& data, bool isSelect, std::function<void()> callBack)
{
	const UnitRow& unit = *data.UnitTableData;
	_callBack = std::move(callBack);
	kRareSpr->SetColor(GetRarityColor(unit.Rarity));
	ShowTexture(kUnitTex, GetUnitIconTexture(&unit));
	kNameLabel->SetText(Text(unit.Name));
	kAttributeSpr->SetSprite(GetUnitAttributeTypeSprName_Slot(static_cast<int>(unit.AttributeType)));
	kAttributeLabel->SetText(Text(EnumText(unit.AttributeType)));
	kClassSpr->SetSprite(GetUnitClassTypeSprName(unit.ClassType));
	kClassLabel->SetText(Text(EnumText(unit.ClassType)));
	kDispositionSpr->SetSprite(GetUnitDispositionSprName_Slot(static_cast<int>(unit.Disposition)));
	kDispositionLabel->SetText(Text(EnumText(unit.Disposition)));
	kStatTable->Reposition();

	// Pieces may exceed the need. With 100 needed, 40 fill the bar to 0.4, while 130 show a full
	// bar and a coloured 130. Testing isFull first also avoids a division by a need of zero.
	const bool isFull = data.PieceCount >= NeededPieces();
	kPieceGauge->InitGaugeUnit(isFull ? 1 : static_cast<float>(data.PieceCount) / static_cast<float>(NeededPieces()),
		Format(isFull ? "[E7D183FF]{0}[-]" : "{0}", data.PieceCount));
	kNeedLabel->SetText(Format("/{0}", NeededPieces()));
	kFullObj->SetActive(isFull);
	kDimObj->SetActive(!isFull);
	// Marks a unit the player already owns, but only while pieces are short.
	kMetObj->SetActive(!isFull && FindBestCopy(GameInfo::Instance().UnitList.Items(), unit.ID));
	kSelectObj->SetActive(isSelect);
}

void UIRecruitPopup::OnAwake()
{
	kMainFList->Connect([this] { return _filteredDataList.size(); },
		[this](UIRecruitUnitListSlot& row, int index) {
			const RecruitUnitData& data = _filteredDataList[static_cast<size_t>(index)];
			// The id is captured, not the entry, because Renewal replaces the list while the row
			// keeps its callback.
			const int id = data.UnitTableData->ID;
			row.UpdateSlot(data, id == _selectId, [this, id] { Select(id); });
		});
	kFilterToggle->EventCallBack = [this](int, SelectEvent cause) {
		// Only a tap renews the page; InitComponent sets the toggle from code and needs no renewal
		// for that.
		if (cause == SelectEvent::Click)
		{
			_isRefreshScroll = true;
			RenewalFromStart();
		}
		return true;
	};
}

Task UIRecruitPopup::WaitShowCheck()
{
	LobbyUnitManager::Instance().Init(*kLobbyUnit);
	co_return;
}

void UIRecruitPopup::InitComponent()
{
	kFilterToggle->SetToggle(FToggle::OFF);
	_isRefreshScroll = true;
	StartTask([]() -> Task { co_await SurprisePackageCheck(); }());
}

const RecruitUnitData* UIRecruitPopup::Selected() const
{
	const auto found =
		std::ranges::find(_filteredDataList, _selectId, [](const RecruitUnitData& data) { return data.UnitTableData->ID; });
	return found != _filteredDataList.end() ? &*found : nullptr;
}

void UIRecruitPopup::Renewal()
{
	// The order matters: the list first, then a selection that is in it, then the rows, which
	// compare their id with _selectId.
	_filteredDataList = GetRecruitUnits(GameInfo::Instance(), kFilterToggle->State() == FToggle::ON);
	if (!Selected() && !_filteredDataList.empty())
		_selectId = _filteredDataList.front().UnitTableData->ID;
	const RecruitUnitData* selected = Selected();
	kMainFList->RefreshNotMoveAllItem();
	kNoneObj->SetActive(!selected);
	kUnitPieceRoot->SetActive(selected != nullptr);
	kUnitRoot->SetActive(selected != nullptr);
	Owner().FindBelow("Shadow")->SetActive(selected != nullptr);
	kRecruitBtn->SetEnabled(selected && selected->PieceCount >= NeededPieces());
	// Leaves _isRefreshScroll set, so the scroll is made up for once something is selected.
	if (!selected)
		return;
	// Scrolls once for each request, so an ordinary Renewal leaves the list where the player moved
	// it. The index is the entry's distance from the start of the vector.
	if (std::exchange(_isRefreshScroll, false))
		kMainFList->SpringSetFocus(static_cast<int>(selected - _filteredDataList.data()), 0.5f, true);
	ShowSelected(*selected);
}

// With a gamma of about 2.2, 0.73 to that power is roughly 0.5.
static constexpr float kAwayBrightness = 0.73f; // half the light: colours are gamma-encoded

void UIRecruitPopup::ShowSelected(const RecruitUnitData& data)
{
	const UnitRow* unit = data.UnitTableData;
	const bool isShort = data.PieceCount < NeededPieces();
	kItemListSlot->UpdateSlot(0, eREWARDTYPE::UNITFRAGMENT, data.TableData->ID, data.PieceCount);
	kItemListSlot->SetCounter(false);
	kPieceCountLabel->SetText(GetCurrentMaxString(GameInfo::Instance(), data.PieceCount, NeededPieces(), isShort));
	kCharListSlot->UpdateSlot_TID(0, unit->ID, 1, static_cast<int>(unit->Rarity), 0);
	kCharListSlot->SetCallBack([this, unit](UICharListSlot&) {
		Manager().ShowUI<UIUnitInfoPopup>([unit](UIUnitInfoPopup& popup) { popup.SetData_UnitTableData(*unit, 1); });
	});
	// The model is set up only on a renewal from the start; others leave it as it stands.
	if (IsFromStart())
		LobbyUnitManager::Instance().InitLobbyUnit(
			*kLobbyUnit, *unit, { .light = LightStatus::Book, .colorRatio = isShort ? kAwayBrightness : 1 });
}

/// The player may have earned or spent pieces on the page above.
void UIRecruitPopup::ReEnable()
{
	FComponent::ReEnable();
	LobbyUnitManager::Instance().ReEnableUnit(*kLobbyUnit);
	RenewalFromStart();
}

void UIRecruitPopup::CloseUI()
{
	FComponent::CloseUI();
	LobbyUnitManager::Instance().DestroyUnit(*kLobbyUnit);
}

void UIRecruitPopup::Select(int unitId)
{
	// A tap on the unit already selected does nothing. The id is stored before the renewal, which
	// reads it.
	if (std::exchange(_selectId, unitId) != unitId)
		RenewalFromStart();
}

void UIRecruitPopup::OnClick_Recruit()
{
	const GameInfo& info = GameInfo::Instance();
	// Repeats the test that enables the button, against the list as it is at the tap.
	if (!Selected() || Selected()->PieceCount < NeededPieces())
		return ShowToast(Text("PortalPiece_Error_NeedPiece"));
	if (IsCheckLimit(info, eREWARDTYPE::UNIT, 0, 0, true))
		StartTask(Recruit(_selectId));
}

Task UIRecruitPopup::Recruit(int unitId)
{
	// Keeps taps away while the reply is awaited; on a refusal it is released as the coroutine
	// ends.
	std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock();
	const Reply reply = co_await Send_ReqPortalDefrag(unitId);
	if (!reply)
		co_return;
	// Shows the spent pieces before the introduction covers the page.
	_isRefreshScroll = true;
	RenewalFromStart();

	block.reset(); // it would lie over the introduction's buttons
	const TaskHandle intro = PlayUnitIntro(GameInfo::Instance().RewardList, false); // a copy too: it took a hundred pieces
	co_await intro;
	block = CommonUIManager::Instance().HoldBlock();
	RenewalFromStart(); // the model has been inactive
	co_await Seconds(0.5f);
	ShowToast(Text("OnAck_FusionSummonResult"));
	co_await Seconds(1);
	// Only after the introduction, which is given this list.
	GameInfo::Notes().RewardList.clear();
	const std::vector<RecruitUnitData> ready = GetRecruitUnits(GameInfo::Instance(), true);
	// Select ignores an unchanged id, so the scroll is asked for only if the selection really
	// moves.
	if (!ready.empty() && ready.front().UnitTableData->ID != _selectId)
	{
		_isRefreshScroll = true;
		Select(ready.front().UnitTableData->ID);
	}
}
