/// Advertising that goes on to the next banner by itself, with a dot for each. A tap on a banner leads to what it is about.
#pragma once

#include "engine/widget/Grid.h"
#include "engine/widget/Image.h"
#include "engine/widget/Label.h"
#include "game/screens/FSlot.h"
#include "game/screens/Widgets.h"
#include "game/ui/common/UIScaleOnCenter.h"

#include <vector>

enum class eBannerResType : int32_t;
struct BannerRow;

/// The manager of a scene in which banners lead somewhere: to a screen that can show the thing, or to the shop.
class MovesToBanner
{
public:
	virtual void DirectMoveUI(const BannerRow& banner) = 0;

protected:
	~MovesToBanner() = default;
};

/// The CheckTime row that ends a banner: its product's, if it has one.
int GetBannerCheckTime(const BannerRow& banner);
/// True if the picture holds the banner's words already, in the player's language.
bool ShowBannerPicture(Picture& picture, const BannerRow& banner, eBannerResType place);
/// Leads to what it is about, or says that it is over.
void FollowBanner(const BannerRow& banner);

class UIBannerSmallListSlot : public FSlot
{
	FIELDS(UIBannerSmallListSlot, kBannerTex, kTitleList)
	OPERATIONS(UIBannerSmallListSlot, OnClick_Banner)

public:
	void UpdateSlot(const BannerRow& banner);

private:
	void OnClick_Banner();

	Picture* kBannerTex = nullptr;
	std::vector<Label*> kTitleList; // the words of banners whose picture has none
	const BannerRow* _bannerData = nullptr;
};

class UIBannerRollingUnit : public FUnit
{
	FIELDS(UIBannerRollingUnit, kNextBannerTime, kScrollView, kGrid, kBannerSlotList, kIndicatorGrid, kSelectIndicator,
		kIndicatorList)
	OPERATIONS(UIBannerRollingUnit, OnClick_Indicator)

public:
	/// Called again, it stays at the banner that the player sees.
	void Init(std::vector<const BannerRow*> dataList);
	int SelectedIndex() const { return _selIndex; }

protected:
	void OnFixedStep() override;

private:
	UIScaleOnCenter& Carousel() const { return *kGrid->Owner().Find<UIScaleOnCenter>(); }
	void OnCenterChange(int index);
	void Refresh();
	void OnClick_Indicator(int index);

	float kNextBannerTime = 5;
	ScrollView* kScrollView = nullptr;
	Grid* kGrid = nullptr;
	std::vector<UIBannerSmallListSlot*> kBannerSlotList; // made as they are needed, like the dots
	Grid* kIndicatorGrid = nullptr;
	Object* kSelectIndicator = nullptr;
	std::vector<FIndex*> kIndicatorList;
	std::vector<const BannerRow*> _bannerDataList;
	int _selIndex = 0;
	float _timer = 0;
};
