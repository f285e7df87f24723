/*
 * Links a player's account with the identity a phone holds, Google Play or Game Center, and
 * removes that link. APlatformConnectService refuses requests that can't run, flags the running
 * one and saves the account, while its subclasses supply the sign-in, the server requests and the
 * fields of User. Connect runs SignIn, the phone's answer leads to a server request, and Take
 * turns the reply into the outcome for the caller. Google Play answers through a callback, Game
 * Center through an event, so GameCenterService has to remember who is waiting.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The player's identity in the phone's game service.</summary>
public sealed record PlatformPlayer(string Id, string Name, string AuthCode);

/// <summary>The game service of a phone. Other systems have none.</summary>
public interface IPlatformGames
{
    /// <summary>Signs the player in. Calls back once, with the player, with an error, or with neither if he has cancelled.</summary>
    void Authenticate(Action<PlatformPlayer?, string?> onDone);
}

/// <summary>Links the account with an identity that the phone already knows.</summary>
public abstract class APlatformConnectService(AccountServices services) : AConnectService(services)
{
    /// <summary>
    /// Each flag is true from the start of a request until its callback, and nothing else clears
    /// it. SignIn, LinkByName and SendDisconnect must therefore call back on every path, or later
    /// requests stay refused as busy.
    /// </summary>
    private bool _isConnecting, _isDisconnecting;

    /// <summary>Whether the phone has this service. If not, it isn't offered.</summary>
    public abstract bool IsAvailable { get; }
    public abstract string? GetUsername();
    protected abstract string? PlayerId { get; }
    public override bool IsConnected() => !string.IsNullOrEmpty(PlayerId);
    public bool IsConnecting() => _isConnecting;
    public bool IsDisconnecting() => _isDisconnecting;

    /// <summary>Gets the player's identity from the phone and lets the server link it to the account.</summary>
    public void Connect(Action<ConnectOutcome> onDone) => Connect(IsAvailable ? SignIn : null, onDone);

    /// <summary>Pretends that a player with this name uses a phone. For developers.</summary>
    public void Cheat_Connect(string username, Action<ConnectOutcome> onDone) => Connect(then => LinkByName(username, then), onDone);

    /// <summary>
    /// A null signIn stands for a phone without the service. The order of the checks decides the
    /// answer: an account that is already linked gets SuccessAlreadyConnected even on such a phone.
    /// Cheat_Connect passes a function in any case, so it doesn't need the service.
    /// </summary>
    private void Connect(Action<Action<ConnectOutcome>>? signIn, Action<ConnectOutcome> onDone)
    {
        if (_isConnecting) Abort(new(ConnectResult.ErrorConnecting, Error: Busy));
        else if (IsConnected()) Abort(new(ConnectResult.SuccessAlreadyConnected, GetUsername()));
        else if (signIn == null) Abort(new(ConnectResult.ErrorAuthenticationFailed, Error: NotAvailable));
        else
        {
            // Set before signIn, which may call back at once; set afterwards, the flag would then
            // stay true.
            _isConnecting = true;
            MarkAsTried(User);
            Services.Account.Save();
            LogConnect(null);
            signIn(outcome =>
            {
                // Cleared first, so that onDone can start another attempt without being refused as
                // busy.
                _isConnecting = false;
                onDone(outcome);
            });
        }

        // Leaves _isConnecting alone, because on a busy refusal the flag belongs to the attempt
        // that is still running.
        void Abort(ConnectOutcome outcome)
        {
            LogConnect(outcome.Result);
            onDone(outcome);
        }
    }

    /// <summary>Removes the link. It is refused while another request is running.</summary>
    public void Disconnect(EventCallback? callback)
    {
        if (_isConnecting || _isDisconnecting || PlayerId is not { Length: > 0 } id)
        {
            // The message depends on the link alone: during a first Connect there is no PlayerId
            // yet, so it says "Not connected", while a linked account with a running disconnect
            // gets Busy.
            callback?.Invoke(new() { errorCode = "not_disconnected", message = IsConnected() ? Busy : "Not connected" });
            return;
        }
        _isDisconnecting = true;
        SendDisconnect(id, error =>
        {
            // Cleared after a failure too. The link then stays in the account, and Disconnect can
            // be called again.
            _isDisconnecting = false;
            if (error is null)
            {
                Track(Step.Disconnected, id);
                Forget(User);
                Services.Account.Save();
            }
            callback?.Invoke(error);
        });
    }

    /// <summary>Removes the link on this device only. For developers.</summary>
    public void DevDisconnect()
    {
        if (_isConnecting || _isDisconnecting) return;
        Forget(User);
        Services.Account.Save();
    }

    /// <param name="refusal">The reason for a refusal; null if the phone is asked.</param>
    protected abstract void LogConnect(ConnectResult? refusal);
    protected abstract void MarkAsTried(UserData user);
    protected abstract void SignIn(Action<ConnectOutcome> onDone);
    protected abstract void LinkByName(string username, Action<ConnectOutcome> onDone);
    protected abstract void SendDisconnect(string id, EventCallback callback);
    protected abstract void Forget(UserData user);
}

public sealed class GooglePlayService(AccountServices services, IPlatformGames? games) : APlatformConnectService(services)
{
    public override bool IsAvailable => games is not null;
    public override string? GetUsername() => User.googleUsername;
    protected override string? PlayerId => User.googleUserId;
    protected override string ConnectStep => "GoogleConnect";
    public bool HasTriedToGoogleConnect() => User.triedToGoogleConnect;

    /// <summary>Signs in again if the account is linked. Otherwise nothing happens.</summary>
    /// <param name="onAuthenticateFailed">Called with whether the player has cancelled.</param>
    public void AuthenticateConnected(Action<PlatformPlayer> onAuthenticate, Action<bool> onAuthenticateFailed)
    {
        LogLine($"{nameof(GooglePlayService)} {(IsConnected() ? "Connected -> Start authenticating" : "Not connected")}");
        if (!IsConnected()) return;
        if (games is null) onAuthenticateFailed(false);
        else games.Authenticate((player, error) =>
        {
            // No player and no error means cancelled: (null, null) gives true, (null, "timeout")
            // gives false. A phone without the service also gives false, as nobody has cancelled.
            if (player is null) onAuthenticateFailed(error is null);
            else onAuthenticate(player);
        });
    }

    protected override void LogConnect(ConnectResult? refusal) => LogLine($"{nameof(GooglePlayService)}.Authenticate(){refusal switch
    {
        null => "", ConnectResult.ErrorConnecting => " - Already connecting", ConnectResult.SuccessAlreadyConnected => " - Already connected", _ => $" - {NotAvailable}",
    }}");

    protected override void LogFailure(string step, Error error) =>
        KalnViewLogger.Log("Error in Google Play connection", LogTopic.General, LogLevel.Warning, StackDict.New("errorCode", error.errorCode));

    /// <summary>
    /// Adds the step's number to the first event, so the Google events must follow GoogleConnected
    /// in the order and spacing of Step. A step with the value 1 gives the event numbered one
    /// higher.
    /// </summary>
    protected override GraphTrackingEvent? GetEvent(Step step) => GraphTrackingEvent.GoogleConnected + (int)step;
    protected override void MarkAsTried(UserData user) => user.triedToGoogleConnect = true;
    protected override void SendDisconnect(string id, EventCallback callback) => Services.Server.GooglePlayDisconnect(User.clientSecret, id, callback);
    protected override void Forget(UserData user) => user.RemoveGoogleUser();

    /// <summary>
    /// games can't be null here, because Connect passes SignIn on only if IsAvailable is true.
    /// </summary>
    protected override void SignIn(Action<ConnectOutcome> onDone) => games!.Authenticate((player, error) =>
    {
        if (player is null)
        {
            Log(nameof(IPlatformGames.Authenticate), $"failed: {error ?? "Authentication canceled"}");
            // A cancellation is logged but not tracked as a failure. The caller gets the same
            // result for both and can tell them apart only by Error, which is null after a
            // cancellation.
            if (error is not null) Services.Social.GraphAction(GraphTrackingEvent.GoogleAuthenticationFailed);
            onDone(new(ConnectResult.ErrorAuthenticationFailed, Error: error));
            return;
        }
        Log(nameof(IPlatformGames.Authenticate), player.AuthCode == "" ? $"Failed to get Google auth code for {player.Id}" : "Received Google auth code");
        Services.Social.GraphAction(GraphTrackingEvent.GoogleAuthenticated, player.Id);
        Services.Social.GraphAction(player.AuthCode == "" ? GraphTrackingEvent.GoogleAuthCodeFailed : GraphTrackingEvent.GoogleAuthCode, player.Id);
        // The player is signed in on the phone, but the server would get no code to check, so the
        // attempt ends without a request. Tracking then shows GoogleAuthenticated followed by
        // GoogleAuthCodeFailed.
        if (player.AuthCode == "") onDone(new(ConnectResult.ErrorAuthenticationFailed, Error: "No code for the server"));
        else GoogleConnect(player, onDone, isCheat: false);
    });

    protected override void LinkByName(string username, Action<ConnectOutcome> onDone) => GoogleConnect(new(username, username, ""), onDone, isCheat: true);

    private void GoogleConnect(PlatformPlayer player, Action<ConnectOutcome> onDone, bool isCheat)
    {
        LogStart();
        // The new fields are handed to Take as a function, which leaves it to Take whether and
        // when the account changes.
        Services.Server.GoogleConnect(player.Id, player.AuthCode, User.clientSecret, Device, isCheat, (answer, refusal) => onDone(
            Take(answer, refusal, player.Id, player.Name, user => (user.googleUserId, user.googleUsername) = (player.Id, player.Name))));
    }
}

public enum GameCenterConnectState { Idle = 0, Authenticating = 1, Connecting = 2 }

public sealed class GameCenterService : APlatformConnectService
{
    /// <summary>
    /// The caller who waits for the phone's answer. SignIn sets it and OnAuthenticate takes it, so
    /// it is null again while the server is asked.
    /// </summary>
    private Action<ConnectOutcome>? _onDone;

    /// <param name="isAvailable">Whether the phone has this service.</param>
    public GameCenterService(AccountServices services, bool isAvailable) : base(services)
    {
        IsAvailable = isAvailable;
        if (!isAvailable) return;
        // Subscribed before AuthenticateConnected, so that an early answer finds its handler.
        // Nobody waits for that answer, so OnAuthenticate only logs it.
        GameCenterIntegrationApple.onAuthenticate += OnAuthenticate;
        AuthenticateConnected();
    }

    public override bool IsAvailable { get; }
    public override string? GetUsername() => User.gameCenterUsername;
    protected override string? PlayerId => User.gameCenterUserId;
    protected override string ConnectStep => "GameCenterConnect";
    public bool HasTriedToConnect() => User.triedToConnectToGameCenter;
    /// <summary>
    /// Derived from two fields, not stored. A normal attempt goes from Idle to Authenticating while
    /// _onDone is set, to Connecting once OnAuthenticate has taken it, and back to Idle.
    /// Cheat_Connect never sets _onDone, so it shows Connecting from the start.
    /// </summary>
    public GameCenterConnectState GetConnectState() => !IsConnecting() ? GameCenterConnectState.Idle : _onDone is null ? GameCenterConnectState.Connecting : GameCenterConnectState.Authenticating;

    /// <summary>Signs in again if the account is linked, without waiting for the result.</summary>
    public void AuthenticateConnected()
    {
        LogLine($"{nameof(GameCenterService)} {(IsConnected() ? "Connected -> Start authenticating" : "Not connected")}");
        if (IsConnected()) GameCenterIntegrationApple.AuthenticateAsync();
    }

    public static void ClearAchievements() => GameCenterIntegrationApple.ResetAllAchievements(null);

    protected override GraphTrackingEvent? GetEvent(Step step) => GraphTrackingEvent.GameCenterConnected + (int)step;
    protected override void LogConnect(ConnectResult? refusal) => Log(nameof(Connect), refusal switch
    {
        null => "Start authenticating", ConnectResult.ErrorConnecting => $"Abort due bad connect state {GetConnectState()}", ConnectResult.SuccessAlreadyConnected => "Abort - Already connected!",
        _ => $"Abort - {NotAvailable}",
    });

    protected override void MarkAsTried(UserData user) => user.triedToConnectToGameCenter = true;
    protected override void SendDisconnect(string id, EventCallback callback) => Services.Server.GameCenterDisconnect(User.clientSecret, id, callback);
    protected override void Forget(UserData user) => user.RemoveGameCenterUser();

    protected override void SignIn(Action<ConnectOutcome> onDone)
    {
        // Stored before the phone is asked, because an answer that finds no callback is dropped,
        // and _isConnecting would then never be cleared.
        _onDone = onDone;
        GameCenterIntegrationApple.Authenticate();
    }

    /// <summary>The phone also reports players who sign in outside of the game.</summary>
    private void OnAuthenticate(GameCenterAuthenticationDto? proof, string? error)
    {
        // Without this check, a player who signs in outside of the game would be linked to the
        // account without having asked for it.
        if (_onDone is not { } onDone)
        {
            Log(nameof(OnAuthenticate), "Abort due to missing callbacks");
            return;
        }
        // Cleared before anything is called, so that a second report is ignored and a new attempt
        // started from onDone keeps its own callback.
        _onDone = null;
        // An error outweighs a proof that comes with it, and an empty error text counts as none. A
        // missing proof is a failure even without an error, so unlike with Google Play a
        // cancellation is tracked as one too.
        if (proof is null || !string.IsNullOrEmpty(error))
        {
            Log(nameof(OnAuthenticate), $"Error {error}");
            Services.Social.GraphAction(GraphTrackingEvent.GameCenterAuthenticationFailed);
            onDone(new(ConnectResult.ErrorAuthenticationFailed, Error: error));
            return;
        }
        Log(nameof(OnAuthenticate), $"All good, connecting now! playerId {proof.playerId}");
        Services.Social.GraphAction(GraphTrackingEvent.GameCenterAuthenticated, proof.playerId);
        GameCenterConnect(proof, onDone, isCheat: false);
    }

    /// <summary>
    /// Only these two fields are filled, so gamePlayerId and teamPlayerId keep their defaults, both
    /// in the request and in what is stored on success.
    /// </summary>
    protected override void LinkByName(string username, Action<ConnectOutcome> onDone) => GameCenterConnect(new() { displayName = username, playerId = username }, onDone, isCheat: true);

    private void GameCenterConnect(GameCenterAuthenticationDto proof, Action<ConnectOutcome> onDone, bool isCheat)
    {
        LogStart();
        // The function uses the same proof that was sent, so the stored ids match the checked ones
        // even if the phone reports another player meanwhile.
        Services.Server.GameCenterConnect(User.clientSecret, proof, Device, isCheat, (answer, refusal) => onDone(Take(
            answer, refusal, proof.playerId, proof.displayName, user => user.SetGameCenterUser(proof.playerId, proof.gamePlayerId, proof.teamPlayerId, proof.displayName))));
    }
}
