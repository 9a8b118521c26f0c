// What the department screen does with a finished line-up: it saves a cheering team, or sends the units to work.
#include "game/ui/school/departments/UISchoolDepartmentDetailPopup.h"

#include "game/requests/SchoolActivityRequests.h"
#include "game/requests/StageRequests.h"
#include "game/rules/DepartmentLineUp.h"
#include "game/ui/common/Messages.h"

bool UISchoolDepartmentDetailPopup::IsCheckSelectUnit() const
{
	// All busy members are named in one toast with one reason. The reason is "done" only if every
	// one of them has finished; a single unit still at work switches it to the other text.
	const GameInfo& info = GameInfo::Instance();
	std::vector<std::string> busy;
	bool areDone = true;
	for (const UnitRef& unit : _selUnitList)
		if (IsDepartmentEquipUnit(*unit))
		{
			busy.push_back(Text(unit->TableData->Name));
			areDone &= unit->IsDepartmentDoneUnit(info);
		}
	if (!busy.empty())
		ShowToast(Text("Deck_Unavailable_Msg", BusyReason(areDone), ListNames(info, busy)));
	return busy.empty();
}

void UISchoolDepartmentDetailPopup::SaveDeck()
{
	// The edits go to a copy, because _deckData has to stay as saved for the comparison below and
	// for IsDepartmentEquipUnit. A place without a unit is written as 0.
	DeckData deck = _deckData;
	for (size_t place = 0; place < deck.UnitUIDList.size(); place++)
		deck.ChangeUnit(static_cast<int>(place), UnitAt(place) ? UnitAt(place)->UnitUID : 0);
	// With all places filled and the ids unchanged in the same order, there is nothing to send.
	if (_selUnitList.size() == deck.UnitUIDList.size() && deck.UnitUIDList == _deckData.UnitUIDList)
		CloseUI();
	else if (IsCheckSelectUnit())
		CloseAfter(Send_ReqSetUnitDeck(deck));
}

void UISchoolDepartmentDetailPopup::StartWork()
{
	const GameInfo& info = GameInfo::Instance();
	const DepartmentSlotData* slot = info.DepartmentSlotList.Look(_slotTableData->ID);
	if (!slot)
		return;
	if (_selUnitList.empty())
	{
		// An empty line-up is a valid choice and sends no work; the finished request lets it close
		// by the same path as the others.
		ClearIdleLineUp(_slotTableData->ID);
		return CloseAfter(Request::Ended());
	}
	if (!CanStartWork(*_playTableData, _selUnitList))
		return ShowToast(Text("OnAck_AutoSetErrorDesc", _playTableData->ReqNum));
	if (!IsCheckSelectUnit())
		return;
	// Starts from the saved slot and replaces only the work and the units, which keep their seat
	// order.
	DepartmentSlotData work = *slot;
	work.DepartmentPlayID = _playTableData->ID;
	work.UIDList.clear();
	for (const UnitRef& unit : _selUnitList)
		work.UIDList.push_back(unit->UnitUID);
	CloseAfter(Send_ReqDepartmentStart({ work }));
}

void UISchoolDepartmentDetailPopup::CloseAfter(const Request& request)
{
	request.Then(*this, [this](const Reply& reply) {
		// The reply comes later, when the popup may already be closed. After a failure it stays
		// open with the line-up as it was.
		if (!reply || !IsActive())
			return;
		CloseUI();
	});
}
