/// The settings that founding and managing a school share: emblem, level limit, language, join policy and two texts.
/// Template: Slot/School/Form.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/InputField.h"
#include "engine/widget/Label.h"
#include "engine/widget/Slider.h"
#include "game/ui/common/CloseEdited.h"
#include "game/ui/school/SchoolCommon.h"
#include "game/ui/school/emblem/EmblemSlots.h"

/// A text of some lines, with its counter and the mark for a refused one. Template: Slot/School/TextBox.
class UISchoolTextUnit : public FUnit
{
	FIELDS(UISchoolTextUnit, kInputField, kLimitLabel, kWrongObj)

public:
	void SetValue(std::string_view text);
	const std::string& Value() const { return kInputField->Value(); }
	/// Tells the player what is wrong, and marks the text.
	bool Check();
	void HideWrong() { kWrongObj->SetActive(false); }

protected:
	void OnLoaded() override;

private:
	void OnValueChange();

	InputField* kInputField = nullptr;
	Label* kLimitLabel = nullptr;
	Object* kWrongObj = nullptr;
};

class UISchoolFormUnit : public FUnit
{
	FIELDS(UISchoolFormUnit, kSchoolMarkSlot, kCustomMarkBtn, kCustomOnObj, kPresetGrid, kPresetList, kRankLimitSlider,
		kRankLimitLabel, kUseLanguageLabel, kJoinCondiLabel, kJoinCondiListObj, kIntroUnit, kNoticeUnit)
	OPERATIONS(UISchoolFormUnit, OnClick_SwitchMarkEdit, OnClick_EditMark, OnValueChange_RankLimit, OnClick_UseLanguage,
		OnClick_JoinCondi, OnClick_JoinCondiListBtn)

public:
	/// Drops all edits.
	void Load(const SchoolData& school);
	/// Whether anything has changed since it was loaded or saved.
	bool IsEdited() const { return Content() != _saved; }
	void MarkSaved() { _saved = Content(); }
	/// Validates the introduction, then the notice.
	bool CheckTexts();
	void HideWrongMarks();

	SchoolMarkData Mark;
	int RankLimit = 1;
	eLANGUAGE Language = eLANGUAGE::KOR;
	eJoinCondiType JoinType = eJoinCondiType::Public;
	const std::string& Intro() const { return kIntroUnit->Value(); }
	const std::string& Notice() const { return kNoticeUnit->Value(); }

private:
	using Contents = std::tuple<SchoolMarkData, int, eLANGUAGE, eJoinCondiType, std::string, std::string>;
	Contents Content() const { return { Mark, RankLimit, Language, JoinType, Intro(), Notice() }; }
	void RefreshMark();
	void RefreshOptions();
	void OnClick_SwitchMarkEdit();
	void OnClick_EditMark();
	void OnValueChange_RankLimit();
	void OnClick_UseLanguage();
	void OnClick_JoinCondi() { kJoinCondiListObj->Toggle(); }
	void OnClick_JoinCondiListBtn(int index);

	UISchoolMarkListSlot* kSchoolMarkSlot = nullptr;
	Object *kCustomMarkBtn = nullptr, *kCustomOnObj = nullptr;
	Grid* kPresetGrid = nullptr;
	std::vector<UISchoolMarkPresetSlot*> kPresetList;
	Slider* kRankLimitSlider = nullptr;
	Label *kRankLimitLabel = nullptr, *kUseLanguageLabel = nullptr, *kJoinCondiLabel = nullptr;
	UIDropListUnit* kJoinCondiListObj = nullptr;
	UISchoolTextUnit *kIntroUnit = nullptr, *kNoticeUnit = nullptr;
	Contents _saved;
};

/// Lets the player pick a language; `chosen` is not called once `owner` is gone.
void AskSchoolLanguage(Component& owner, eLANGUAGE current, std::function<void(eLANGUAGE)> chosen);
