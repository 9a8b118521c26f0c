/*
 * Holds the editable settings of a school and keeps the widgets in step with them. Load fills
 * both; after that a handler changes one setting and calls RefreshMark or RefreshOptions to show
 * it. The two texts live in their input fields alone. Edits are found by comparing the present
 * content with the snapshot that MarkSaved takes.
 */
#include "game/ui/school/members/SchoolForm.h"

#include "engine/core/Text.h"
#include "game/rules/Names.h"
#include "game/rules/Words.h"
#include "game/screens/Screen.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UILanguageSelectPopup.h"
#include "game/ui/common/widgets/Fill.h"
#include "game/ui/school/emblem/UISchoolMarkCustomPopup.h"

static int MaxTextLength() { return GameInfo::Instance().GameConfig.SchoolNoticeMaxLength; }

void UISchoolTextUnit::OnLoaded()
{
	LimitToOneLine(*kInputField, MaxTextLength(), [this] { OnValueChange(); });
}

void UISchoolTextUnit::SetValue(std::string_view text)
{
	kInputField->SetValue(ToPrintable(text), true);
	OnValueChange();
}

void UISchoolTextUnit::OnValueChange()
{
	// Counts UTF-16 units, so a character outside the basic plane, such as most emoji, counts as
	// two.
	kLimitLabel->SetText(Text("School_MsgMaximum", Utf16Length(Value()), MaxTextLength()));
	HideWrong();
}

bool UISchoolTextUnit::Check()
{
	const bool isFine = IsCheckInputWord(GameInfo::Instance(), Value(), MaxTextLength(), false, true);
	kWrongObj->SetActive(!isFine);
	return isFine;
}

// The picker is a popup of its own and may outlive `owner`. The guard lets callers capture `this`
// in `chosen`.
void AskSchoolLanguage(Component& owner, eLANGUAGE current, std::function<void(eLANGUAGE)> chosen)
{
	const auto guarded = [alive = Ref(&owner), chosen = std::move(chosen)](eLANGUAGE language) {
		if (alive)
			chosen(language);
	};
	FManager::Instance().ShowUI<UILanguageSelectPopup>(
		[current, guarded](UILanguageSelectPopup& popup) { popup.SetData(current, guarded); });
}

void UISchoolFormUnit::Load(const SchoolData& school)
{
	const int maxLevel = GameInfo::Instance().GameConfig.AccountMaxLevel;
	Mark = school.SchoolMark;
	// A school without a limit may carry 0, while levels here start at 1.
	RankLimit = std::max(school.RankLimit, 1);
	Language = school.Language;
	JoinType = school.JoinType;
	// OnValueChange_RankLimit turns this back into the same limit by truncating. With a top level
	// of 100, a limit of 50 gives 0.5, and 1 + 99 * 0.5 = 50.5 becomes 50.
	kRankLimitSlider->SetValue(RankLimit > 1 ? static_cast<float>(RankLimit) / static_cast<float>(maxLevel) : 0, true);
	kJoinCondiListObj->Reset();
	kIntroUnit->SetValue(school.IntroDesc);
	kNoticeUnit->SetValue(school.NoticeDesc);
	RefreshMark();
	RefreshOptions();
	// Has to come last: the snapshot reads the texts back from their fields, where ToPrintable may
	// have altered them, so a fresh form doesn't count as edited.
	MarkSaved();
}

void UISchoolFormUnit::HideWrongMarks()
{
	kIntroUnit->HideWrong();
	kNoticeUnit->HideWrong();
}

bool UISchoolFormUnit::CheckTexts()
{
	HideWrongMarks();
	// Stops at the first refused text, so the player gets one complaint at a time.
	return kIntroUnit->Check() && kNoticeUnit->Check();
}

void UISchoolFormUnit::RefreshMark()
{
	kSchoolMarkSlot->UpdateSlot(Mark);
	kCustomMarkBtn->SetActive(Mark.ShowCustom);
	kCustomOnObj->SetActive(Mark.ShowCustom);
	const auto frames = GetEmblems(GameInfo::Instance(), eEmblemGroup::Frame);
	GrowRows(kPresetList, frames.size(), [&](UISchoolMarkPresetSlot& row, size_t i) {
		const int frame = frames[i]->TableID;
		// The row previews the bare frame. Choosing it replaces the frame alone, so the custom
		// picture and its placement survive.
		row.UpdateSlot(static_cast<int>(i), { .FrameID = frame }, frame == Mark.FrameID, [this, frame](int) {
			Mark.FrameID = frame;
			RefreshMark();
		});
	});
	kPresetGrid->Reposition();
}

void UISchoolFormUnit::RefreshOptions()
{
	kRankLimitLabel->SetText(Text("School_CondiRank", RankLimit));
	kUseLanguageLabel->SetText(SchoolLanguageName(Language));
	kJoinCondiLabel->SetText(GetSchoolJoinCondiName(GameInfo::Instance(), JoinType));
}

void UISchoolFormUnit::OnClick_SwitchMarkEdit()
{
	Mark.ShowCustom = !Mark.ShowCustom;
	RefreshMark();
}

void UISchoolFormUnit::OnClick_EditMark()
{
	// The editor may still be open when this form is gone, hence the reference that is tested
	// before use.
	const auto saved = [self = Ref(this)](const SchoolMarkData& edited) {
		if (!self)
			return;
		self->Mark = edited;
		self->RefreshMark();
	};
	FManager::Instance().ShowUI<UISchoolMarkCustomPopup>(
		[mark = Mark, saved](UISchoolMarkCustomPopup& editor) { editor.SetData(mark, saved); });
}

void UISchoolFormUnit::OnValueChange_RankLimit()
{
	const auto range = static_cast<float>(GameInfo::Instance().GameConfig.AccountMaxLevel - 1);
	RankLimit = TruncateToInt(1 + range * kRankLimitSlider->Value());
	RefreshOptions();
}

void UISchoolFormUnit::OnClick_UseLanguage()
{
	AskSchoolLanguage(*this, Language, [this](eLANGUAGE chosen) {
		Language = chosen;
		RefreshOptions();
	});
}

void UISchoolFormUnit::OnClick_JoinCondiListBtn(int index)
{
	kJoinCondiListObj->Close();
	// The entries of the drop list must stand in the order of the enum's values.
	JoinType = static_cast<eJoinCondiType>(index);
	RefreshOptions();
}
