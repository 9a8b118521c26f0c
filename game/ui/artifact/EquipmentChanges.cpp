// A unit puts on its equipment, takes it off, or takes it over from another unit.
#include "game/ui/artifact/UIEquipmentDetailPopup.h"

#include "game/base/Formats.h"
#include "game/requests/ArtifactRequests.h"
#include "game/rules/ArtifactPlans.h"
#include "game/rules/Artifacts.h"
#include "game/rules/Goods.h"
#include "game/screens/CommonUIManager.h"
#include "game/ui/common/Messages.h"
#include "game/ui/shop/BuyPopups.h"

static constexpr int kGold = static_cast<int>(eGOODSTYPE::GOLD);

// The question is captured by value, because the caller's locals may be gone by the time the popup
// is filled.
static void Ask(const UIEquipmentChangePopup::Question& question)
{
	FManager::Instance().ShowUI<UIEquipmentChangePopup>([question](UIEquipmentChangePopup& popup) { popup.SetData(question); });
}

void UIEquipmentDetailPopup::OnClick_AutoFill()
{
	// The comparison is closed before anything else, since each way out of here either changes the
	// selection or puts a question or toast over the screen.
	CloseCompare();
	if (!_canFill)
		return ShowPromising();
	// With false the search leaves out what costs gold, so a find goes on without asking. An empty
	// result leads to the question about paid changes.
	const std::vector<ArtifactRef> found = FindBestOutfit(GameInfo::Instance(), *_selUnitData, false);
	found.empty() ? AskForBetter() : static_cast<void>(StartTask(FillPlaces(found)));
}

/// Where nothing is better now, a fresh core may still become so.
void UIEquipmentDetailPopup::ShowPromising()
{
	const GameInfo& info = GameInfo::Instance();
	const ArtifactRef core = FindPromisingArtifact(info, *_selUnitData);
	if (!core)
		return ShowToast(Text("Equipment_NothingBetter"));
	// The part has to be set before the toast is built, because the level named there is that of
	// the core worn in this very place.
	_selectPartType = core->TableData->Parts;
	_selArtifact = core;
	RedrawFromTop();
	ShowToast(Text("Equipment_BetterLater", GetWornArtifact(info, *_selUnitData, _selectPartType)->Level));
}

/// The empty places first, since they cost nothing.
Task UIEquipmentDetailPopup::FillPlaces(std::vector<ArtifactRef> found)
{
	Task putOn = PutOnAll(std::move(found));
	co_await putOn;
	const GameInfo& info = GameInfo::Instance();
	// Both searches run again on the changed unit. If a request failed, the free search still
	// finds something, and the player is not asked for gold on top of the failure.
	if (FindBestOutfit(info, *_selUnitData, false).empty() && !FindBestOutfit(info, *_selUnitData, true).empty())
		AskForBetter();
}

/// Worn cores are changed for gold.
void UIEquipmentDetailPopup::AskForBetter()
{
	const GameInfo& info = GameInfo::Instance();
	const std::vector<ArtifactRef> better = FindBestOutfit(info, *_selUnitData, true);
	RewardData price(eREWARDTYPE::GOODS, kGold, 0);
	// The cores are tried on a copy, so the power after the change can be told while the real unit
	// stays as it is until a reply comes.
	UnitData dressed = *_selUnitData;
	for (const ArtifactRef& artifact : better)
	{
		// Each price is planned against the real unit, not the copy. The sum therefore covers what
		// is worn now, whatever the loop has already put on the copy.
		price.Value += PlanEquip(info, *_selUnitData, *artifact).cost;
		dressed.PutOn(*artifact);
	}
	// The copy's sets are worked out once all cores are on it, and before its list of sets is read
	// below.
	SetUnitActiveArtifactSet(info, dressed);
	std::string question = Text(
		"Equipment_AskBetter", better.size(), ToCount(_selUnitData->GetUnitPower(info)), ToCount(dressed.GetUnitPower(info)));
	// Only sets that the unit does not have yet are named. With A active now and A and B
	// afterwards, the question gains one line, for B.
	for (const eArtifactSetType set : dressed.ActiveArtifactSetList) // which may be why a core with fewer stars is the better one
		if (const ArtifactsSetRow* row = info.GameTable->FindArtifactsSet(static_cast<int>(set));
			row && std::ranges::count(_selUnitData->ActiveArtifactSetList, set) == 0)
			question += "\n" + Text("Equipment_NewSet", Text(row->Name));
	// The popup may outlive this screen, hence the test of self. The gold is checked at the moment
	// of the yes, not when the question was put.
	const auto change = [self = Ref(*this), better, price] {
		if (self && IsCheckCost(GameInfo::Instance(), price, true))
			self->StartTask(self->PutOnAll(better));
	};
	// The change popup has room for one pair of cores. Two or more go to the plain purchase
	// question with the sum as its price.
	if (better.size() == 1) // which can be shown
		return Ask({ eEquipmentArtifactType::Swap, static_cast<int>(price.Value), Text("Artifact_Change_Title"), question,
			GetWornArtifact(info, *_selUnitData, better.front()->TableData->Parts), better.front(), change, {}, _selUnitData });
	Manager().ShowUI<UIBuyConfirmPopup>([=](UIBuyConfirmPopup& popup) { popup.SetData(question, price, change); });
}

// Sends one request per core and waits for each reply. The first failure ends the row, but what
// went on before it stays on, so the selection, the power and the screen are brought up to date in
// either case.
Task UIEquipmentDetailPopup::PutOnAll(std::vector<ArtifactRef> artifacts)
{
	const GameInfo& info = GameInfo::Instance();
	const auto block = CommonUIManager::Instance().HoldBlock();
	const int powerBefore = _selUnitData->GetUnitPower(info);
	for (const ArtifactRef& artifact : artifacts)
	{
		// Planned anew for every core, since the replies before it may have changed what the unit
		// wears, and with it the step and the cost.
		const EquipPlan plan = PlanEquip(info, *_selUnitData, *artifact);
		// Only a swap carries gold. Any other step is sent as a plain equip request.
		const Request request = plan.step == EquipPlan::Swap
			? Send_ReqChangeArtifact(_selUnitData->UnitUID, artifact->ArtifactUID, kGold, plan.cost)
			: Send_ReqArtifactEquip(_selUnitData->UnitUID, artifact->ArtifactUID);
		const Reply reply = co_await request;
		if (!reply)
			break;
	}
	SelectWorn();
	kStatsChangeUnit->SetUnit(powerBefore, _selUnitData->GetUnitPower(info));
	RedrawFromTop();
}

// The plan decides how the selected core gets onto the unit: at once if that is free, after a
// question if it replaces a core or takes one from another unit, or not at all, with a notice or
// toast giving the reason.
void UIEquipmentDetailPopup::OnClick_Equip()
{
	const GameInfo& info = GameInfo::Instance();
	CloseCompare();
	const EquipPlan plan = PlanEquip(info, *_selUnitData, *_selArtifact);
	// The two ids are copied for the requests, which may be sent long after this method has
	// returned and the selection has moved on.
	const int64_t unit = _selUnitData->UnitUID, artifact = _selArtifact->ArtifactUID;
	const std::string name = GetArtifactName(info, *_selArtifact->TableData);
	const std::string& unitName = Text(_selUnitData->TableData->Name);
	// Captures by reference, which holds only because it is called before the method returns. The
	// inner function, which lives on in the popup, copies the ids and the cost.
	const auto askToChange = [&](eEquipmentArtifactType type, const std::string& description) {
		Ask({ type, plan.cost, Text("Artifact_Change_Title"), description, plan.replaced, _selArtifact,
			ChangeWith([=, cost = plan.cost] { return Send_ReqChangeArtifact(unit, artifact, kGold, cost); }), {},
			_selUnitData });
	};
	switch (plan.step)
	{
	case EquipPlan::Unknown:
		return;
	case EquipPlan::NeedsEvolution:
		Manager().ShowUI<UIEquipmentNotiPopup>([core = _selArtifact](UIEquipmentNotiPopup& popup) { popup.SetData(core); });
		return;
	case EquipPlan::WrongDisposition:
		return ShowToast(Text("Artifact_Disposition_Failed"));
	case EquipPlan::PutOn:
		StartTask(Change([=] { return Send_ReqArtifactEquip(unit, artifact); }));
		return;
	// The popup types and the text keys use "swap" and "change" the other way round: a swap on the
	// same unit reads the Change text, and a takeover the Swap text.
	case EquipPlan::Swap:
		return askToChange(eEquipmentArtifactType::Swap, Text("Artifact_Change_Desc", name, name));
	case EquipPlan::TakeOver:
		return askToChange(eEquipmentArtifactType::Change,
			Text("Artifact_Swap_Desc", name, Text(plan.wearer->TableData->Name), unitName, unitName));
	}
}

void UIEquipmentDetailPopup::OnClick_UnEquip()
{
	CloseCompare();
	const int64_t unit = _selUnitData->UnitUID, artifact = _selArtifact->ArtifactUID;
	const int cost = GetUnEquipCost(GameInfo::Instance(), _selArtifact->Grade);
	// Given as the question's destroy answer, this puts the destroy button in the place of No. The
	// core is held by the callback, so a later selection does not alter which one is meant.
	const auto destroy = [self = Ref<UIEquipmentDetailPopup>(this), core = _selArtifact] {
		if (self)
			self->AskToDestroy(core);
	};
	Ask({ eEquipmentArtifactType::Remove, cost, Text("Artifact_Clear_Title"), Text("Artifact_Clear_Desc"), _selArtifact, nullptr,
		ChangeWith([=] { return Send_ReqClearArtifact(unit, artifact, kGold, cost); }), destroy, _selUnitData });
}

void UIEquipmentDetailPopup::AskToDestroy(const ArtifactRef& artifact)
{
	std::string name = GetArtifactName(GameInfo::Instance(), *artifact->TableData);
	// A raised core is named with its level, such as "Name +9", and one at level 0 by its name
	// alone.
	if (artifact->Level > 0)
		name += Format(" +{0}", artifact->Level);
	// A locked core is not destroyed from here. The player is offered a change of its lock instead
	// and has to ask for the destruction again.
	if (!artifact->IsLock)
		return AskLoss(Text("NoticeTitle"), Text("Artifact_Destruction_Desc", name), ChangeWith([artifact] {
			// The removal popup has stayed open beneath this question, so it is hidden just before
			// the request goes out.
			FManager::Instance().HideUI<UIEquipmentChangePopup>();
			return Send_ReqRemoveArtifact(artifact->ArtifactUID);
		}));
	AskConfirm(
		Text("NoticeTitle"), Text("Artifact_Destruction_Fail_Desc"), [artifact] { Send_ReqArtifactSetState({ artifact }); });
}

// Wraps a request so that it is built and sent only when the player confirms, and not at all if
// the screen is gone by then.
std::function<void()> UIEquipmentDetailPopup::ChangeWith(std::function<Request()> send)
{
	return [self = Ref<UIEquipmentDetailPopup>(this), send = std::move(send)] {
		if (self)
			self->StartTask(self->Change(send));
	};
}

/// In the place of the selected core, so that its level can be raised. Nothing if that is empty now.
void UIEquipmentDetailPopup::SelectWorn()
{
	// Without a selected core the part comes from the selected place, as after a move to the next
	// empty one.
	const bool isPlaced = _selArtifact && _selArtifact->TableData;
	_selArtifact =
		GetWornArtifact(GameInfo::Instance(), *_selUnitData, isPlaced ? _selArtifact->TableData->Parts : _selectPartType);
}

// Runs one confirmed change and shows its result. A failed reply leaves the selection and the
// screen as they were.
Task UIEquipmentDetailPopup::Change(std::function<Request()> send)
{
	const GameInfo& info = GameInfo::Instance();
	const auto block = CommonUIManager::Instance().HoldBlock();
	// Power and emptiness must be read before the request, because the reply changes the data that
	// they come from.
	const int powerBefore = _selUnitData->GetUnitPower(info);
	const bool wasEmpty = !GetWornArtifact(info, *_selUnitData, _selectPartType);
	const Request request = send();
	const Reply reply = co_await request;
	if (!reply)
		co_return;
	GameInfo::Notes().RewardList.clear(); // a destroyed artifact is answered like a sale
	SelectWorn();
	if (wasEmpty && GetWornArtifact(info, *_selUnitData, _selectPartType)) // he goes on with the next
		if (const eArtifactType next = FindPartToFill(info, *_selUnitData); next != eArtifactType::NONE)
		{
			// The next place is empty, so no core may stay selected from the one just filled.
			// Replacing a worn core does not move on.
			_selectPartType = next;
			_selArtifact = nullptr;
		}
	kStatsChangeUnit->SetUnit(powerBefore, _selUnitData->GetUnitPower(info));
	RedrawFromTop();
}
