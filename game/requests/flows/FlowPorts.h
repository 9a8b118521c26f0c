/// What the flows ask of screens, cut scenes and services, beyond RulePorts and RequestPorts.
///
/// A flow is a rule that sends or waits. It is a task of the screen that runs it, and ends with that screen.
#pragma once

#include "engine/task/Task.h"
#include "game/base/Singleton.h"
#include "game/rules/ScreenRequest.h"
#include "schema/ProgressEnums.h"

#include <string>

enum class eGachaScene
{
	SingleUnit,
	ManyUnits,
	Weapons
};

class FlowPorts : public Singleton<FlowPorts>
{
public:
	FlowPorts() = default;
	virtual ~FlowPorts() = default;

	/// Ends when the screen is open, or has failed to open.
	virtual Task ShowScreen(ScreenRequest request) = 0;
	/// Starts the cut scene, which goes on to show GameInfo::PortalResultData.
	virtual void PlayGacha(eGachaScene scene) = 0;

	/// An in-app purchase. True once it is paid for and delivered; a failure has been shown.
	virtual TaskOf<bool> BuyProductID(std::string productId) = 0;
	virtual std::string GetProductPrice(const std::string& productId) const = 0;

	/// An analytics event that is sent once per account and id.
	virtual void LogUniqueEvent(eAnalyticsLogEvent event, int id) = 0;
};

inline FlowPorts& Flows() { return FlowPorts::Instance(); }
