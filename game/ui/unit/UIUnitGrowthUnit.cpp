#include "game/ui/unit/UIUnitGrowthUnit.h"

#include "game/base/Formats.h"
#include "game/base/UISounds.h"
#include "game/requests/UnitRequests.h"
#include "game/requests/flows/Shopping.h"
#include "game/rules/Goods.h"
#include "game/rules/Locks.h"
#include "game/rules/Rewards.h"
#include "game/rules/UnitValues.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/common/filter/UISortFilterPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/framework/CommonUIManager.h"
#include "game/ui/framework/UIEffects.h"
#include "game/ui/unit/GrowthResults.h"

static constexpr int kSurpriseGrade = 5; // a unit that is ready for its last star may bring an offer
static constexpr int kEffectSound = 19;
static constexpr float kLevelUpEffectSeconds = 0.5f;
static constexpr float kStarEffectSeconds = 1;

void UIUnitGrowthUnit::Connect(Hooks hooks)
{
	_hooks = std::move(hooks);
	kMaterialSelectFList->Connect([this] { return _choice.ListedCount(); },
		[this](UIUnitMaterialSlot& row, int index) {
			row.UpdateSlot(eMaterialSlotType::SelectList, index, _choice.Listed(static_cast<size_t>(index)));
			row.SetCallBack([this](const MaterialSlotData& material) { OnCallBack_AddMaterial(material); },
				[this](const MaterialSlotData& material) { OnCallBack_RemoveMaterial(material); });
		});
	kMaterialFilterToggle->EventCallBack = [this](int, SelectEvent cause) {
		if (cause == SelectEvent::Click)
			OpenMaterialFilter();
		return cause != SelectEvent::Click;
	};
	kAutoSelectItemToggle->EventCallBack = [](int index, SelectEvent cause) {
		if (cause != SelectEvent::Enable)
			GameInfo::Instance().IsAutoSelectMaterialItem = index == FToggle::ON;
		return true;
	};
}

// Preview ------------------------------------------------------------------------------------------------------------

void UIUnitGrowthUnit::Show(GrowthStep step)
{
	if (_isCelebrating && _operation.IsRunning())
		return;
	const bool isOther = step.kind != _step.kind || step.unit != _step.unit;
	_step = std::move(step);
	Hide(kLvUpEffectObj, kGradeUpEffectObj, kEvoUpEffectObj);
	if (_isListOpen)
		RefreshMaterialSelectPopup(isOther);
	RefreshIncreaseInfo();
	if (_step.kind == eGrowth::Grade && _step.unit->Grade == kSurpriseGrade && !_surpriseCheck.IsRunning() &&
		PreviewGrowth(GameInfo::Instance(), _step, {}).isOpen)
		_surpriseCheck.Start([]() -> Task { co_await ShowSurprisePackageCheck(); }());
}

void UIUnitGrowthUnit::RefreshIncreaseInfo()
{
	static constexpr const char* kCaptions[] = { "Level_Up_Button", "Grade_Up_Button", "Evo_Up_Tab", "Skill_Up_Tab" };
	const GameInfo& info = GameInfo::Instance();
	const GrowthPreview preview = PreviewGrowth(info, _step, _choice.Chosen());
	const bool isEvolution = _step.kind == eGrowth::Evolution;
	const bool isGrade = _step.kind == eGrowth::Grade;
	if (_isListOpen)
		kMaterialSelectFList->RefreshNotMoveAllItem();
	ShowPanel(preview);
	for (Label* label : kExpLabelList)
		::SetActive(label, false);
	if (isEvolution)
		ShowRecipe(preview);
	else
		ShowMaterialSlots(preview);
	kMaterialGrid->Reposition();

	kIncreaseLabel->SetText(Text(kCaptions[static_cast<int>(_step.kind)]));
	kNeedGoldGoodsUnit->InitGoodsUnit(static_cast<int>(eGOODSTYPE::GOLD), preview.gold, true);
	kIncreaseBtn->SetEnabled(isGrade ? preview.isReady : preview.isOpen);
	kAutoFillBtn->SetEnabled(preview.isOpen && !(isGrade && preview.isReady));
	::SetActive(kAutoFillBtn, !isEvolution);
	kAutoSelectItemToggle->SetActive(!isEvolution);
	kAutoSelectItemToggle->SetToggle(info.IsAutoSelectMaterialItem);
}

void UIUnitGrowthUnit::ShowPanel(const GrowthPreview& preview)
{
	kLevelUpRoot->SetActive(_step.kind == eGrowth::Level);
	kGradeUpRoot->SetActive(_step.kind == eGrowth::Grade);
	kEvoUpRoot->SetActive(_step.kind == eGrowth::Evolution);
	kSkillUpRoot->SetActive(_step.kind == eGrowth::Skill);
	switch (_step.kind)
	{
	case eGrowth::Level:
		return kLevelUpRoot->SetLVUpInfo(*_step.unit, preview);
	case eGrowth::Grade:
		return kGradeUpRoot->SetInfo(*_step.unit, preview);
	case eGrowth::Evolution:
		return kEvoUpRoot->SetInfo(*_step.unit, preview);
	case eGrowth::Skill:
		return kSkillUpRoot->SetSkillInfo(_step, preview, _hooks.skillTapped);
	}
}

void UIUnitGrowthUnit::ShowMaterialSlots(const GrowthPreview& preview)
{
	using enum eMaterialSlotType;
	const std::vector<MaterialSlotData>& chosen = preview.materials;
	const bool isLevel = _step.kind == eGrowth::Level;
	size_t openSlots = preview.isOpen ? kMatSlotList.size() : 0;
	if (!isLevel) // one slot for each piece that is still wanted
		openSlots = chosen.size() + static_cast<size_t>(std::max(preview.pieceLimit - GetMaterialCount(chosen), 0));

	FillRows(kMatSlotList, kMatSlotList.size(), [&](UIUnitMaterialSlot& slot, size_t i) {
		if (i >= chosen.size())
		{
			slot.UpdateSlot(i < openSlots ? Add : MaxLevel, static_cast<int>(i));
			if (i < openSlots)
				slot.SetCallBack([this](const MaterialSlotData&) { ShowMaterialSelectPopup(true); });
			return;
		}
		slot.UpdateSlot(isLevel ? LevelMat : _step.kind == eGrowth::Grade ? GradeMat : SkillMat, static_cast<int>(i), chosen[i]);
		slot.SetCallBack([this](const MaterialSlotData& material) { OnCallBack_RemoveMaterial(material); });
		const int attribute = static_cast<int>(_step.unit->TableData->AttributeType);
		if (isLevel)
			ShowText(kExpLabelList[i], ToCount(GetUnitMaterialExp(GameInfo::Instance(), chosen[i], attribute), true));
	});
}

void UIUnitGrowthUnit::ShowRecipe(const GrowthPreview& preview)
{
	FillRows(kMatSlotList, 2, [&](UIUnitMaterialSlot& slot, size_t i) {
		if (i >= preview.materials.size() || preview.materials[i].TID <= 0)
			return slot.UpdateSlot(eMaterialSlotType::MaxLevel, static_cast<int>(i));
		slot.UpdateSlot(eMaterialSlotType::EvoMat, static_cast<int>(i), preview.materials[i]);
		slot.SetCallBack([](const MaterialSlotData& item) {
			const RewardData reward(item.UID, item.Type, item.TID, item.HaveCount, false);
			ShowRewardInfo(GameInfo::Instance(), &reward);
		});
	});
}

// Material list ------------------------------------------------------------------------------------------------------

void UIUnitGrowthUnit::ShowMaterialSelectPopup(bool isAnim)
{
	if (std::exchange(_isListOpen, true))
		return;
	_listClosing.Cancel();
	::SetActive(kMaterialSelectRoot, true);
	kMaterialSelectRoot->Play("UnitLevelUpPopupUnitListOpen");
	if (!isAnim)
		kMaterialSelectRoot->SetNormalizedTime(1);
	RefreshMaterialSelectPopup(true);
	_hooks.listToggled();
}

static Task CloseList(Ref<ClipPlayer> root)
{
	root->Play("UnitLevelUpPopupUnitListClose");
	co_await Until([&root] { return !root || !root->IsPlaying(); });
	SetActive(root.Get(), false);
}

void UIUnitGrowthUnit::HideMaterialSelectPopup(bool isAnim)
{
	_choice.Clear();
	kLevelUpRoot->Gauge().Forget();
	const bool wasOpen = std::exchange(_isListOpen, false);
	if (isAnim && wasOpen)
		_listClosing.Start(CloseList(kMaterialSelectRoot));
	else
		::SetActive(kMaterialSelectRoot, false);
	if (wasOpen)
		_hooks.listToggled();
}

void UIUnitGrowthUnit::RefreshMaterialSelectPopup(bool fromStart)
{
	const GameInfo& info = GameInfo::Instance();
	_choice.Rebuild(info, _step, info.UnitUpgradeMaterialFilter, kMatSlotList.size());
	if (fromStart)
		kMaterialSelectFList->RefreshAllItem();
	kMaterialFilterToggle->SetActive(_step.kind != eGrowth::Skill);
	kMaterialFilterToggle->SetToggle(info.UnitUpgradeMaterialFilter.IsFiltered());
	kMaterialEmptyLabel->SetActive(_choice.ListedCount() == 0);
}

void UIUnitGrowthUnit::OpenMaterialFilter()
{
	const auto apply = [self = Ref(*this)](const FilterData& edited) {
		GameInfo::Instance().UnitUpgradeMaterialFilter.Copy(edited);
		if (self && self->_isListOpen)
			self->RefreshMaterialSelectPopup(true);
	};
	FManager::Instance().ShowUI<UISortFilterPopup>([apply](UISortFilterPopup& popup) {
		popup.SetData(UISortFilterPopup::eType::UpgradeMaterial_Unit, GameInfo::Instance().UnitUpgradeMaterialFilter, apply);
	});
}

void UIUnitGrowthUnit::OnCallBack_AddMaterial(const MaterialSlotData& material)
{
	const GameInfo& info = GameInfo::Instance();
	if (material.unitData && !IsCheckUnitLockState(info, material.unitData->LockState(info), "Select_Unavailable_Msg"))
		return;
	if (const std::optional<size_t> place = _choice.AddMaterial(info, material))
	{
		RefreshIncreaseInfo();
		kMatSlotList[*place]->PlayTween();
	}
}

void UIUnitGrowthUnit::OnCallBack_RemoveMaterial(const MaterialSlotData& material)
{
	_choice.RemoveMaterial(material);
	RefreshIncreaseInfo();
}

void UIUnitGrowthUnit::OnClick_AutoFillBtn()
{
	const GameInfo& info = GameInfo::Instance();
	ShowMaterialSelectPopup(true);
	if (_choice.AutoFill(info, info.IsAutoSelectMaterialItem))
		RefreshIncreaseInfo();
}

void UIUnitGrowthUnit::OnClick_HideMaterialPopup()
{
	HideMaterialSelectPopup(true);
	RefreshIncreaseInfo();
}

void UIUnitGrowthUnit::ClickFirstListedMaterial()
{
	for (int index = 0; index < kMaterialSelectFList->TotalItemCount(); index++)
		if (const Object* row = kMaterialSelectFList->FindRow(index))
			return row->Find<UIUnitMaterialSlot>()->OnClick_Center();
}

// The request --------------------------------------------------------------------------------------------------------

void UIUnitGrowthUnit::Increase()
{
	if (_operation.IsRunning() || !Owner().IsActive())
		return;
	const GameInfo& info = GameInfo::Instance();
	// A unit may have been locked or sold since it was chosen. The player then sees the new choice before paying for it.
	const int pieces = GetMaterialCount(_choice.Chosen());
	if (_isListOpen)
		RefreshMaterialSelectPopup(false);
	if (GetMaterialCount(_choice.Chosen()) != pieces)
		return RefreshIncreaseInfo();

	GrowthPreview preview = PreviewGrowth(info, _step, _choice.Chosen());
	if (!preview.isReady)
		return;
	if (preview.recipe ? !IsCheckReqItem(info, *preview.recipe, 1, true)
					   : !IsCheckGoods(info, eGOODSTYPE::GOLD, preview.gold, true))
		return;
	_isCelebrating = false;
	_operation.Start(Grow(_step, std::move(preview)));
}

template <class Popup>
static Task ShowUntilClosed(std::function<void(Popup&)> setData)
{
	const TaskHandle opening = FManager::Instance().ShowUI<Popup>(std::move(setData));
	co_await opening;
	co_await Until([] { return !FManager::Instance().IsActiveUI<Popup>(); });
}

static TaskOf<bool> Confirm(std::string text)
{
	const auto isAccepted = std::make_shared<bool>(false);
	Task question = ShowUntilClosed<UIMessagePopup>([text, isAccepted](UIMessagePopup& popup) {
		popup.SetData(Text("NoticeTitle"), text);
		popup.SetYesNoButton(Text("Confirm"), Text("Cancel"), [isAccepted] { *isAccepted = true; });
	});
	co_await question;
	co_return *isAccepted;
}

static Request Send(const GrowthStep& step, const GrowthPreview& preview)
{
	const int64_t uid = step.unit->UnitUID;
	switch (step.kind)
	{
	case eGrowth::Level:
		return Send_ReqUnitGrowExpLv(uid, preview.materials, preview.gold);
	case eGrowth::Grade:
		return Send_ReqUnitGradeUp({ uid }, preview.materials, preview.gold);
	case eGrowth::Evolution:
		return Send_ReqUnitEvoUp(uid, preview.materials, preview.gold);
	case eGrowth::Skill:
		break;
	}
	return Send_ReqUnitSkillUp(uid, step.skillIndex, preview.materials, preview.gold);
}

static Task ShowSkillResult(const GrowthStep& step, const UnitData& before)
{
	const GameInfo& info = GameInfo::Instance();
	return ShowUntilClosed<UIUnitSkillResultPopup>(
		[level = GetOwnSkill(info, before, step.skillIndex).Level, skill = GetOwnSkill(info, *step.unit, step.skillIndex),
			row = before.TableData](UIUnitSkillResultPopup& popup) { popup.SetData(level, skill, row); });
}

Task UIUnitGrowthUnit::Grow(GrowthStep step, GrowthPreview preview)
{
	const GameInfo& info = GameInfo::Instance();
	const UnitData before = *step.unit;
	const int beforePower = before.GetUnitPower(info);
	if (const std::string_view warning = GetGrowthWarning(step, preview.materials); !warning.empty())
	{
		const bool isAccepted = co_await Confirm(Text(warning));
		if (!isAccepted)
			co_return;
	}
	const Reply reply = co_await Send(step, preview);
	if (!reply)
		co_return;

	FManager::Instance().RenewalTopUI();
	_isCelebrating = true;
	if (step.kind == eGrowth::Level)
		co_await CelebrateLevelUp(before, step.unit);
	else if (step.kind != eGrowth::Skill)
		co_await CelebrateStar(step);
	Finish(step);
	if (step.kind == eGrowth::Skill)
		co_await ShowSkillResult(step, before);
	if (step.kind != eGrowth::Level || step.unit->Level > before.Level)
		_hooks.powerChanged(beforePower, step.unit->GetUnitPower(info));
}

static Task PlayEffect(Object* effect, float seconds)
{
	const auto block = CommonUIManager::Instance().HoldBlock();
	UISounds::Instance().PlayUISnd(kEffectSound);
	TweenerPlay(*effect);
	co_await Seconds(seconds);
}

Task UIUnitGrowthUnit::CelebrateLevelUp(UnitData before, UnitRef unit)
{
	{
		const auto block = CommonUIManager::Instance().HoldBlock();
		const TaskHandle slide = kLevelUpRoot->Gauge().PlayLevelUp(before, *unit);
		co_await slide;
	}
	if (unit->Level <= before.Level)
		co_return;
	HideMaterialSelectPopup(true); // it would cover the figure that is celebrated
	co_await PlayEffect(kLvUpEffectObj, kLevelUpEffectSeconds);
	Task result =
		ShowUntilClosed<UIUnitLevelUpResultPopup>([unit, level = before.Level](auto& popup) { popup.SetData(unit, level); });
	co_await result;
}

Task UIUnitGrowthUnit::CelebrateStar(GrowthStep step)
{
	const bool isGrade = step.kind == eGrowth::Grade;
	HideMaterialSelectPopup(true);
	co_await PlayEffect(isGrade ? kGradeUpEffectObj : kEvoUpEffectObj, kStarEffectSeconds);
	const auto setData = [unit = step.unit](auto& popup) { popup.SetData(unit); };
	Task result =
		isGrade ? ShowUntilClosed<UIUnitGradeUpResultPopup>(setData) : ShowUntilClosed<UIUnitEvolutionResultPopup>(setData);
	co_await result;
}

void UIUnitGrowthUnit::Finish(const GrowthStep& step)
{
	_isCelebrating = false;
	HideMaterialSelectPopup(false);
	_hooks.grown(step);
	if (step.kind == eGrowth::Level && PreviewGrowth(GameInfo::Instance(), step, {}).isOpen)
		ShowMaterialSelectPopup(false);
}
