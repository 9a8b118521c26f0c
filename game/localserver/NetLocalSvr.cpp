#include "game/localserver/NetLocalSvr.h"

#include "game/localserver/Recharge.h"
#include "game/state/GameInfo.h"

NetLocalSvr::NetLocalSvr() : NetLocalSvr(GameInfo::Instance()) {}

NetLocalSvr::NetLocalSvr(GameInfo& info)
	: LocalSvrCore(info), ArenaAnswers(shared), ArtifactAnswers(shared), ClubAnswers(shared), LoginAnswers(shared),
	  MissionAnswers(shared), PortalAnswers(shared), SchoolAnswers(shared), StageAnswers(shared), StoreAnswers(shared),
	  UnitAnswers(shared), UserAnswers(shared)
{
}

int Answers::Commit()
{
	if (_info.IsLoggedIn())
		RechargeTickets(_info); // a ticket that was just spent starts its timer in the same transaction
	_account.Commit();
	return LocalResult::kSuccess;
}
