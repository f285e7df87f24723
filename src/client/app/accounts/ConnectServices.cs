using KalnCore;
using KalnMeta;

namespace KalnClient;

public enum ConnectResult
{
    Success = 0, SuccessAlreadyConnected = 1, ErrorConnecting = 2, ErrorAuthenticationFailed = 3, ErrorConnectFailed = 4,

    /// <summary>The identity already belongs to another account of the game.</summary>
    OtherAccount = 5,
}

/// <summary>The result of linking an identity to the account.</summary>
/// <param name="Error">The error, for developers.</param>
/// <param name="IsUnanswered">Whether the server has not answered.</param>
/// <param name="Decide">Has to be called with the player's decision whether this device changes to the other account. Nothing changes before that.</param>
public sealed record ConnectOutcome(ConnectResult Result, string? UserName = null, string? Error = null, bool IsUnanswered = false, Action<bool>? Decide = null);

/// <summary>The objects that all ways of linking an account need.</summary>
public sealed record AccountServices(
    SocialTracker Social, ITracking Tracking, IAccountEventService Server, IClientSaveData Account, ClientAPI Client, GameStateSynchronizer State, DeviceData Device);

/// <summary>Links the account with an identity, with which the player can find it on other devices.</summary>
public abstract class AConnectService(AccountServices services) : ISignInService
{
    private static readonly string[] _linked = ["ok", "created"];

    protected const string Busy = "Connect or disconnect in progress", NotAvailable = "Not available";

    protected enum Step { Connected, Switched, SwitchCancelled, Failed, Disconnected }

    /// <summary>The event to report; null for none.</summary>
    protected abstract GraphTrackingEvent? GetEvent(Step step);

    public abstract bool IsConnected();

    protected AccountServices Services => services;
    protected UserData User => services.Account.GetUserData();
    protected DeviceDataDto Device => services.Device.GetDeviceDataInfoForTracking();

    /// <summary>The name in the log of the request to the server.</summary>
    protected abstract string ConnectStep { get; }

    /// <summary>The name of the identity's ID in the log.</summary>
    protected virtual string IdName => "playerId";

    protected void Log(string step, string message) => LogLine($"{GetType().Name}.{step}: {message}");
    protected static void LogLine(string line) => QMLogger.LogDebug(line, CommonLogCategory.Breadcrumbs, LogTopic.MultiDeviceFlow);
    protected void LogStart() => Log(ConnectStep, "Start connecting to the backend");

    /// <summary>Logs only the code of the error, because the server's text may repeat the request.</summary>
    protected virtual void LogFailure(string step, Error error) => Log(step, $"Error {error.errorCode}");

    protected void Track(Step step, string? id)
    {
        if (GetEvent(step) is { } it) services.Social.GraphAction(it, id);
    }

    /// <param name="id">The ID of the identity.</param>
    /// <param name="link">Stores the link on the device.</param>
    protected ConnectOutcome Take(AccountConnectResponseDto? answer, Error? error, string? id, string? userName, Action<UserData> link)
    {
        if (error is null && _linked.Contains(answer?.status))
        {
            Log(ConnectStep, $"Looking good, Status {answer!.status}");
            Track(Step.Connected, id);
            link(User);
            services.Account.Save();
            return new(ConnectResult.Success, userName);
        }
        if (error is null && answer is { status: "link_available", newUserId: { Length: > 0 } other })
        {
            return new(ConnectResult.OtherAccount, userName, Decide: isSwitching =>
            {
                if (isSwitching) LocalAccountSwitch(answer, other, id, link);
                else CancelAccountSwitch(id);
            });
        }
        error ??= new() { errorCode = "unknown_status", message = answer?.status };
        LogFailure(ConnectStep, error);
        Track(Step.Failed, id);
        return new(ConnectResult.ErrorConnectFailed, Error: error.GetErrorMessage(), IsUnanswered: !TransportErrors.IsRefusal(error) || TransportErrors.IsClosed(error));
    }

    protected virtual void CancelAccountSwitch(string? id)
    {
        Log(nameof(CancelAccountSwitch), $"Aborting account switch{(id is null ? "" : $" for {IdName} {id}")}");
        Track(Step.SwitchCancelled, id);
    }

    private void LocalAccountSwitch(AccountConnectResponseDto answer, string newUserId, string? id, Action<UserData> link)
    {
        Log(nameof(LocalAccountSwitch), $"Switching to a new account | {(id is null ? "" : $"{IdName}: {id}, ")}newUserId: {newUserId}");
        Track(Step.Switched, id);
        services.Tracking.SwitchAccounts(User.userId, newUserId);
        services.Client.SwitchUser(newUserId, link);
        if (answer.player?.ToString() is { Length: > 0 } player)
        {
            services.State.SetSkipNextDiscrepancyCheck();
            services.State.SetProgression(player);
        }
    }
}

/// <summary>Changes this device to an account with a code from another device.</summary>
public sealed class TransferCodeConnectService(AccountServices services) : AConnectService(services)
{
    private bool _connecting;

    public override bool IsConnected() => false;
    protected override string ConnectStep => nameof(TransferCodeConnect);

    // The code opens the account, so it is sent only to the server.
    protected override GraphTrackingEvent? GetEvent(Step step) => step switch
    {
        Step.Switched => GraphTrackingEvent.CodeTransferConnectedSwitch, Step.SwitchCancelled => GraphTrackingEvent.CodeTransferConnectCancelledSwitch,
        Step.Failed => GraphTrackingEvent.CodeTransferConnectFailed, _ => null,
    };

    public void TransferCodeConnect(string? transferCode, Action<ConnectOutcome> onDone, bool isCheat = false)
    {
        if (string.IsNullOrEmpty(transferCode) || _connecting)
        {
            onDone(new(ConnectResult.ErrorConnecting, Error: _connecting ? Busy : "Missing transfer code"));
            return;
        }
        _connecting = true;
        LogStart();
        Services.Server.TransferCodeConnect(transferCode, User.clientSecret, Device, isCheat, (answer, error) =>
        {
            _connecting = false;
            var outcome = Take(answer, error, null, null, static _ => { });
            if (outcome.Result == ConnectResult.OtherAccount)
            {
                Log(ConnectStep, $"Link available, newUserId: {answer!.newUserId}");
                Services.Social.GraphAction(GraphTrackingEvent.CodeTransferConnectLinkAvailable);
            }
            onDone(outcome);
        });
    }
}
