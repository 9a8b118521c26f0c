/*
 * Sorts the guide table once into groups and topics, then draws them as foldable rows beside the
 * pages of the selected topic. Rows and the selection point into that tree, so it must not change
 * after OnAwake, and SetData finds nothing before it. A click on a topic or page button changes
 * the selection or the page number and redraws from the start; folding a group only lays the list
 * out again.
 */
#include "game/ui/lobby/guide/UIGuidePopup.h"

#include "game/base/Application.h"
#include "game/ui/common/widgets/Fill.h"

void UISubGuidSlot::UpdateSlot(const GuideSubData& topic, bool select, std::function<void()> callback)
{
	kNormalLabel->SetKey(topic.head->SubGroupName);
	kSelectLabel->SetKey(topic.head->SubGroupName);
	::SetActive(kNormalLabel, !select);
	kSelectObj->SetActive(select);
	_callback = std::move(callback);
}

void UIGuideSlot::UpdateSlot(GuideMainData& group, const GuideSubData* selected, std::function<void()> onFold,
	const std::function<void(const GuideSubData&)>& onSelect)
{
	_mainData = &group;
	_subOpenCallback = std::move(onFold);
	kMainNameLabel->SetKey(group.topics.front().head->MainGroupName);
	GrowRows(kSubUnitList, group.topics.size(), [&](UISubGuidSlot& row, size_t i) {
		const GuideSubData* topic = &group.topics[i];
		row.UpdateSlot(*topic, topic == selected, [onSelect, topic] { onSelect(*topic); });
	});
	// Searches the topic rows by position, so it has to follow GrowRows.
	const bool isSelected = GetSelectDataSubGuide(selected) != nullptr;
	kSelectMainObj->SetActive(isSelected);
	// Only ever unfolds: a redraw leaves other groups as the player set them, but opens the
	// selected one again.
	group.IsOpen |= isSelected;
	SetSubUnit();
}

UISubGuidSlot* UIGuideSlot::GetSelectDataSubGuide(const GuideSubData* topic) const
{
	// Topics are compared by address, not by content. Before the first UpdateSlot there is no
	// group, and the answer is null.
	for (size_t i = 0; _mainData && i < _mainData->topics.size(); i++)
		if (&_mainData->topics[i] == topic)
			return kSubUnitList[i];
	return nullptr;
}

void UIGuideSlot::SetSubUnit()
{
	kArrowSpr->SetFlip(_mainData->IsOpen ? eFlip::None : eFlip::Vertical);
	::SetActive(kGrid, _mainData->IsOpen);
	kGrid->Reposition();
}

void UIGuideSlot::OnClick_MainBtn()
{
	_mainData->IsOpen = !_mainData->IsOpen;
	SetSubUnit();
	Notify(_subOpenCallback);
}

void UIGuidePopup::OnAwake()
{
	const GameClientTable& tables = *GameInfo::Instance().GameClientTable;
	const auto store = static_cast<int>(Application::GetStoreType());
	for (const GuideRow& head : tables.Guides)
	{
		// The first page stands for its topic, so a topic without a page 1 is not listed. A
		// HideServicePlatform of 0 hides it nowhere.
		if (head.SubGroupPage != 1 || (head.HideServicePlatform > 0 && head.HideServicePlatform == store))
			continue;
		const auto isSameTopic = [&](const GuideRow& row) {
			return row.MainGroupID == head.MainGroupID && row.SubGroupID == head.SubGroupID;
		};
		// Groups are matched by id, so their rows need not be adjacent in the table; they appear
		// in the order of their first topic.
		auto group = std::ranges::find_if(
			_mainDataList, [&](const GuideMainData& each) { return each.topics.front().head->MainGroupID == head.MainGroupID; });
		// A new group gets its first topic just below, which keeps `topics.front()` valid for the
		// next search.
		if (group == _mainDataList.end())
			group = _mainDataList.emplace(group);
		if (std::ranges::none_of(group->topics, [&](const GuideSubData& topic) { return isSameTopic(*topic.head); }))
			group->topics.push_back({ &head, tables.FindAllGuide(isSameTopic) });
	}
}

void UIGuidePopup::SetData(const std::string& openPanel)
{
	for (const GuideMainData& group : _mainDataList)
		for (const GuideSubData& topic : group.topics)
			if (topic.head->Prefab == openPanel)
			{
				_selectSubData = &topic;
				return;
			}
}

void UIGuidePopup::InitComponent()
{
	_selectPage = 1;
	_setFocus = true;
	for (GuideMainData& group : _mainDataList)
		group.IsOpen = true;
}

void UIGuidePopup::Renewal()
{
	GrowRows(kSlotList, _mainDataList.size(), [this](UIGuideSlot& row, size_t i) {
		row.UpdateSlot(
			_mainDataList[i], _selectSubData, [this] { RefreshTable(); }, [this](const GuideSubData& topic) { Select(topic); });
	});
	kDescRoot->SetActive(_selectSubData != nullptr);
	kEmpty->SetActive(_selectSubData == nullptr);
	if (_selectSubData)
		ShowPage();
	RefreshTable();
	// Only the first drawing after InitComponent scrolls to the topic. It comes after
	// RefreshTable, because the focus is measured from the laid-out rows.
	if (std::exchange(_setFocus, false))
		FocusSelected();
}

void UIGuidePopup::ShowPage()
{
	const std::vector<const GuideRow*>& pages = _selectSubData->pages;
	// Pages are found by their number, not by position; a gap in the numbers shows the first page.
	const auto found = std::ranges::find(pages, _selectPage, &GuideRow::SubGroupPage);
	const GuideRow& page = found == pages.end() ? *pages.front() : **found;
	ShowTexture(kTexture, page.Icon.empty() ? "" : "Icon/Guide/" + page.Icon.Str() + ".png");
	kGuideTitleLabel->SetKey(page.SubGroupName);
	kGuideDescLabel->SetKey(page.Desc);
	kPageLabel->SetText(Format("{0} / {1}", _selectPage, std::ssize(pages)));
	kPrevBtn->SetEnabled(_selectPage > 1);
	kNextBtn->SetEnabled(_selectPage < std::ssize(pages));
	kDescTable->Reposition();
	kGuideDescScroll->InvalidateBounds();
	if (IsFromStart())
		kGuideDescScroll->ResetPosition();
}

void UIGuidePopup::RefreshTable()
{
	kTable->Reposition();
	kScrollView->InvalidateBounds();
	kScrollView->RestrictWithinBounds(true);
}

void UIGuidePopup::FocusSelected()
{
	constexpr float kAbove = 112; // what precedes the topic stays in sight
	kScrollView->ResetPosition();
	// A topic centred at y -300 scrolls the list by 300 - 112 = 188. One at -80 would give -32,
	// which becomes 0, so the list stays at its top.
	for (const UIGuideSlot* group : kSlotList)
		if (const UISubGuidSlot* row = group->GetSelectDataSubGuide(_selectSubData))
			kScrollView->MoveBy({ 0, std::max(-Widget::BoundsOf(row->Owner(), kTable->Owner()).Center().y - kAbove, 0.0f) });
	kScrollView->RestrictWithinBounds(true);
}

void UIGuidePopup::Select(const GuideSubData& topic)
{
	// Choosing the same topic again would otherwise throw the player back to page 1.
	if (IsPlayAnimtion() || &topic == _selectSubData)
		return;
	_selectSubData = &topic;
	_selectPage = 1;
	RenewalFromStart();
	PlayAnimtion("TAP_GuidePopup", true);
}

void UIGuidePopup::TurnPage(int step)
{
	if (IsPlayAnimtion() || !_selectSubData)
		return;
	// Turning back from page 1 or on from the last page stays there.
	_selectPage = std::clamp(_selectPage + step, 1, static_cast<int>(_selectSubData->pages.size()));
	RenewalFromStart();
}

void UIGuidePopup::OnFrame()
{
	kScrollArrowObj->SetActive(
		kDescRoot->IsActiveSelf() && kGuideDescScroll->CanMoveVertically() && kGuideDescScroll->DragAmount().y <= 0.95f);
}
