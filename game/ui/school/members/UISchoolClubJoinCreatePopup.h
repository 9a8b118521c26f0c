/// For a player without a school: one tab founds one, the other searches for one to join.
#pragma once

#include "game/requests/Request.h"
#include "game/screens/FList.h"
#include "game/screens/FTab.h"
#include "game/ui/common/widgets/PriceUnits.h"
#include "game/ui/school/members/SchoolForm.h"

/// The key of the toast that refuses joining or applying; empty if the player may.
std::string_view WhyNotJoin(const GameInfo& info, const SchoolData& school);

/// One school that the search found. It joins, applies and withdraws by itself.
class UISchoolJoinListSlot : public FSlot
{
	FIELDS(UISchoolJoinListSlot, kSchoolMarkSlot, kNameLabel, kTagLabel, kRankLabel, kMemberLabel, kLanguageLabel,
		kRankLimitLabel, kJoinNowBtn, kJoinBtn, kJoinCancelBtn, kClosedObj)
	OPERATIONS(UISchoolJoinListSlot, OnClick_JoinNow, OnClick_Join, OnClick_JoinCancel, OnClick_Info)

public:
	void UpdateSlot(FComponent& parent, const SchoolData& school);

private:
	bool MayJoin() const;
	void OnClick_JoinNow();
	void OnClick_Join();
	void OnClick_JoinCancel();
	void OnClick_Info();

	UISchoolMarkListSlot* kSchoolMarkSlot = nullptr;
	Label *kNameLabel = nullptr, *kTagLabel = nullptr, *kRankLabel = nullptr, *kMemberLabel = nullptr;
	Label *kLanguageLabel = nullptr, *kRankLimitLabel = nullptr;
	Object *kJoinNowBtn = nullptr, *kJoinBtn = nullptr, *kJoinCancelBtn = nullptr, *kClosedObj = nullptr;
	FComponent* _parent = nullptr;
	SchoolData _data;
};

/// The input of a name or a tag, with its availability check. Template: Slot/School/NameInput.
class UISchoolNameUnit : public FUnit
{
	FIELDS(UISchoolNameUnit, kInputField, kRedDot, kCheckLabel)

public:
	void Connect(int maxLength);
	const std::string& Value() const { return kInputField->Value(); }
	void Clear();
	void HideMarks();
	/// Validates the text, and tells the player what is wrong.
	bool Check(bool showRedDot);
	void ShowUsable();
	void ShowRefused(std::string_view key, bool showRedDot);

private:
	InputField* kInputField = nullptr;
	Object* kRedDot = nullptr;
	Label* kCheckLabel = nullptr;
	int _maxLength = 0;
};

class UISchoolClubJoinCreatePopup : public FComponent
{
	FIELDS(UISchoolClubJoinCreatePopup, kMainTab, kCreateRoot, kForm, kClubNameUnit, kTagNameUnit, kCreateGoodsUnit, kJoinRoot,
		kJoinFList, kEmptyObj, kSearchLanguageLabel, kSearchInputField)
	OPERATIONS(UISchoolClubJoinCreatePopup, OnClick_NameCheck, OnClick_TagCheck, OnClick_CreateClub, OnClick_JoinListSearch,
		OnClick_JoinListRefresh, OnClick_SearchLanguage)

public:
	enum class eTabType
	{
		Create,
		Join,
	};

	/// For the next showing only.
	void SetFirstTab(eTabType tab) { _firstTab = tab; }

	Task WaitShowCheck() override;
	void InitComponent() override;
	void Renewal() override;
	void CloseUI() override;

protected:
	void OnAwake() override;

private:
	bool OnMainTab(eTabType tab, SelectEvent cause);
	void OnClick_NameCheck() { CheckAvailable(*kClubNameUnit); }
	void OnClick_TagCheck() { CheckAvailable(*kTagNameUnit); }
	void CheckAvailable(UISchoolNameUnit& unit);
	void ShowTaken(int result, bool showRedDot);
	void OnClick_CreateClub();
	Task Found();
	void OnClick_JoinListSearch() { SearchJoinList(kSearchInputField->Value(), true); }
	void OnClick_JoinListRefresh() { SearchJoinList("", true); }
	void OnClick_SearchLanguage();
	void ListClubs();
	void SearchJoinList(const std::string& text, bool showToast);

	FTab* kMainTab = nullptr;
	Object *kCreateRoot = nullptr, *kJoinRoot = nullptr, *kEmptyObj = nullptr;
	UISchoolFormUnit* kForm = nullptr;
	UISchoolNameUnit *kClubNameUnit = nullptr, *kTagNameUnit = nullptr;
	UIPriceUnit* kCreateGoodsUnit = nullptr;
	FList* kJoinFList = nullptr;
	Label* kSearchLanguageLabel = nullptr;
	InputField* kSearchInputField = nullptr;

	eTabType _selTab = eTabType::Create;
	eTabType _firstTab = eTabType::Create;
	std::vector<SchoolData> _searchList;
	eLANGUAGE _searchLanguageType = eLANGUAGE::KOR;
	TaskSlot _founding;
};
