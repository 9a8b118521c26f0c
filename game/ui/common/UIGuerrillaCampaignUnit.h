/// The badge of a campaign that runs now.
#pragma once

#include "engine/widget/Image.h"
#include "game/screens/FUnit.h"
#include "schema/ItemEnums.h"

class UIGuerrillaCampaignUnit : public FUnit
{
	FIELDS(UIGuerrillaCampaignUnit, kCampaignSpr)

public:
	/// `type` holds one bit for each option that matters here; the first that runs is shown. A condition of -1 takes any.
	void SetUnit(int type, int condi);
	/// All options of stages.
	void SetStageUnit(int condi);
	/// Gives the type back when it runs, else 0.
	static int IsCheckOpenType(int type, int condi);
	void SetGuerrillaCampaignSpriteName(int type);

private:
	Sprite* kCampaignSpr = nullptr;
};
