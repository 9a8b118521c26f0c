/*
 * Shows a copy of the experience list, one row for each entry, and clears the shared list through
 * the callback that SetData registers.
 */
#include "game/ui/common/rewards/UIRewardUnitExpPopup.h"

#include "game/screens/PupilPictures.h"
#include "game/ui/common/widgets/Fill.h"

void UIRewardUnitExpPopup::SetData(std::string_view titleKey, std::function<void()> callBack)
{
	kTitleLabel->SetKey(titleKey);
	_expList = GameInfo::Instance().ExpList;
	SetCallBack([callBack = std::move(callBack)] {
		// Cleared first, so that the caller's callback finds the list already empty.
		GameInfo::Notes().ExpList.clear();
		Notify(callBack);
	});
}

void UIRewardUnitExpPopup::Renewal()
{
	GrowRows(kUnitSlot, _expList.size(),
		[this](UIBattleResultUnitSlot& row, size_t i) { row.UpdateSlot(static_cast<int>(i), _expList[i], true); });
	constexpr size_t kBesidePupil = 4; // more of them need the whole width
	// One to four entries show the first one's unit; none or five show no picture.
	const UnitRef pupil =
		_expList.empty() || _expList.size() > kBesidePupil ? nullptr : GameInfo::Instance().GetUnitData(_expList.front().UID);
	ShowTexture(kPupilTex, pupil ? GetPupilPicture(pupil->TableData->Icon, ePupilPose::Glad) : "");
	ArrangeRows();
}
