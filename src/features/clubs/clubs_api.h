/*
 * Turns each request of the clubs into one call of a named server function and hands the typed
 * answer to the caller's callback. Most methods go through Ask(), which makes JSON of the
 * parameters, takes the Result out of the answer and passes errors through Quiet(); the calls
 * whose answer nobody reads are made directly. The class adds no state of its own and stores no
 * answer: whoever asks has to bring a changed club or application to ClubsManager himself.
 */
#pragma once
#include "backend/client/server_playfab.h"
#include "backend/client/server_request.h"
#include "backend/requests/clubs.h"

namespace game {

// What the game asks the clubs' service to do. One of the two callbacks follows in a later frame; who gives none for errors doesn't care.
//     ClubsManager::API()->Write({text}, {this, &ClubChat::Written}, {this, &ClubChat::Failed});
class ClubsAPI : public BasePlayFabAPI {
public:
    using BasePlayFabAPI::BasePlayFabAPI;
    // These are plain aliases, so the compiler can still read T from a Callback<const T&>. That is
    // how Ask() learns the type of the answer without being told.
    template<class T> using Success = Callback<const T&>;
    using Error = Callback<const BackendError&>;

    // Sends no parameters. The session uses it twice: for the first login, and later only to get a
    // fresh token.
    void Login(Success<LoginResponse> onSuccess, Error onError = {}) const { Ask(LoginHandler, {}, onSuccess, onError); }
    // with his whole club
    void UpdateUser(Success<User> onSuccess, Error onError = {}) const { Ask(UpdateUserHandler, {}, onSuccess, onError); }
    // Nobody waits for an answer, hence the empty callback for success. Quiet({}) is still needed:
    // without it a failed statistic would count as an error that nobody takes.
    void TrackSearch(const TrackSearchRequest& request) const { CreateCallData().Request(TrackSearchClubs, Json(request), {}, Quiet({})); }

    // The club.
    void Create(const CreateRequest& request, Success<CreateResponse> onSuccess, Error onError = {}) const {
        Ask(CreateHandler, Json(request), onSuccess, onError);
    }
    // The answer is the whole club after the change, not only the changed fields, so it can go
    // straight to ClubsManager::UpdateClub().
    void Update(const UpdateRequest& request, Success<Club> onSuccess, Error onError = {}) const {
        Ask(UpdateHandler, Json(request), onSuccess, onError);
    }
    void ChangeAnnouncement(const ChangeAnnouncementRequest& request, Success<Club> onSuccess, Error onError = {}) const {
        Ask(UpdateAnnouncement, Json(request), onSuccess, onError);
    }
    // No id of a club is sent along, so the caller can't choose which one is meant.
    void Delete(Success<ClubsResult> onSuccess, Error onError = {}) const { Ask(DeleteClubHandler, {}, onSuccess, onError); }
    void Write(const MessageRequest& request, Success<Message> onSuccess, Error onError = {}) const {
        Ask(WriteHandler, Json(request), onSuccess, onError);
    }

    // In and out.
    void Join(const ApplyRequest& request, Success<JoinResponse> onSuccess, Error onError = {}) const {
        Ask(JoinHandler, Json(request), onSuccess, onError);
    }
    // Takes the same request as Join(), but what comes back is an application, not a membership.
    // It has the form that ClubsManager::AppendApplication() takes.
    void Apply(const ApplyRequest& request, Success<UserApplication> onSuccess, Error onError = {}) const {
        Ask(RequestJoinHandler, Json(request), onSuccess, onError);
    }
    // Answers with the player, not with a club: the club is what he no longer has.
    void Leave(Success<User> onSuccess, Error onError = {}) const { Ask(LeaveHandler, {}, onSuccess, onError); }
    void AcceptApplication(const ApplicationRequest& request, Success<AcceptResponse> onSuccess, Error onError = {}) const {
        Ask(AcceptRequestHandler, Json(request), onSuccess, onError);
    }
    // Ask() can't be used here, because its callback must take a result and this one takes
    // nothing. The small lambda drops the answer and only tells that it came.
    void RejectApplication(const ApplicationRequest& request, Callback<> onSuccess, Error onError = {}) const {
        CreateCallData().Request(RejectRequestHandler, Json(request), {nullptr, [onSuccess](auto&) { onSuccess(); }}, Quiet(onError));
    }

    // Its members.
    void ChangeRole(const ChangeRoleRequest& request, Success<Club> onSuccess, Error onError = {}) const {
        Ask(ChangeMemberRoleHandler, Json(request), onSuccess, onError);
    }
    void Remove(const RemoveRequest& request, Success<Club> onSuccess, Error onError = {}) const {
        Ask(KickMemberHandler, Json(request), onSuccess, onError);
    }
    void Mute(const MuteRequest& request, Success<ClubsResult> onSuccess, Error onError = {}) const {
        Ask(MuteMemberHandler, Json(request), onSuccess, onError);
    }
    // Shares its request type with Mute(); the name of the function alone tells the two apart.
    void Unmute(const MuteRequest& request, Success<ClubsResult> onSuccess, Error onError = {}) const {
        Ask(UnmuteMemberHandler, Json(request), onSuccess, onError);
    }

    // These names are the contract with the server and must match its functions letter for letter.
    // The compiler can't notice a wrong one; it shows only when the call is made.
    static constexpr const char *LoginHandler = "Clubs.User.Login", *UpdateUserHandler = "Clubs.User.Update",
                                *CreateHandler = "Clubs.Create", *UpdateHandler = "Clubs.Update",
                                *UpdateAnnouncement = "Clubs.UpdateAnnouncement", *DeleteClubHandler = "Clubs.DeleteClub",
                                *JoinHandler = "Clubs.Join", *RequestJoinHandler = "Clubs.Applications.Send", *LeaveHandler = "Clubs.Leave",
                                *AcceptRequestHandler = "Clubs.Applications.Accept", *RejectRequestHandler = "Clubs.Applications.Reject",
                                *ChangeMemberRoleHandler = "Clubs.Member.ChangeRole", *KickMemberHandler = "Clubs.Member.Kick",
                                *MuteMemberHandler = "Clubs.Member.Mute", *UnmuteMemberHandler = "Clubs.Member.Unmute",
                                *WriteHandler = "Clubs.Chat.Write", *TrackSearchClubs = "Analytics.TrackSearchClubs";

private:
    // T comes from onSuccess and decides how the answer is read: a Success<Club> makes it a
    // BaseResponse<Club>, of which the caller gets the Club alone. Both callbacks are copied into
    // the lambdas, since the answer comes long after this method has returned.
    template<class T> void Ask(const char* function, const Json& parameters, Success<T> onSuccess, Error onError) const {
        CreateCallData<T>().Request(
            function, parameters, {nullptr, [onSuccess](const BaseResponse<T>& answer) { onSuccess(answer.Result); }}, Quiet(onError));
    }
    // An error that nobody takes would lead the player back to the start of the game.
    static Error Quiet(Error onError) { return {nullptr, [onError](const BackendError& error) { onError(error); }}; }
};

}  // namespace game
