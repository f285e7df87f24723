using Engine;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>Changes who plays, where a server knows the players.</summary>
public sealed class DebugAccountPanel : DebugPanel
{
    private const string Live = "live";

    private string _userId = "";

    public override string Name => "Other players";
    public override int Order => 8;
    public override bool IsThere => !IsInBattle && Local.Services.HasAccounts;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugInput("Id of a player", () => _userId, text => _userId = text),
        new DebugButton("Copy that player's state", CopyState) { Question = "Do you want to replace all your progress by that of this player?", IsDangerous = true },
        new DebugButton("Log in from the clipboard", LogIn) { IsDangerous = true, Note = "With what another device has told about its login." },
        new DebugButton("Begin as a new user", BeginAnew) { Question = "Do you want to start with a new user and restart the client?", IsDangerous = true },
    ];

    private void CopyState()
    {
        if (_userId.Trim() is not { Length: > 0 } id) return;
        Local.Services.SkipNextDiscrepancyCheck();
        // The server decides who may do that.
        Local.Services.gameEventTools.Cheat_StateTransfer(id, Live, error =>
        {
            if (error != null) End(error.message ?? error.errorCode ?? "it was refused", LoadAnew);
            else Local.AfterNextSync(problem => End(problem, LoadAnew));
        });
    }

    private void LogIn()
    {
        UserDebugLoginInfo? login = null;
        try
        {
            login = JsonConvert.DeserializeObject<UserDebugLoginInfo>(Devices.Clipboard);
        }
        catch (JsonException)
        {
            // Said below, without what the clipboard holds.
        }
        if (login == null)
        {
            Menus.messagePopup.Get()!.Show("Clipboard data is not login information.");
            return;
        }
        Menus.messagePopup.Get()!.Show($"Do you want to login as userId: {login.userId}?", cancel: true, okCallback: () =>
        {
            Local.Services.SkipNextDiscrepancyCheck();
            if (Menus.Player.DebugProgression.LoginAsOtherUser(login) is { Length: > 0 } refusal) Menus.messagePopup.Get()!.Show(refusal);
            else Local.AfterNextSync(error => End(error, LoadAnew));
        });
    }

    private void BeginAnew()
    {
        Local.Forget();
        Preferences.DeleteAll();
        Local.Services.ResetUser();
        Local.Keep();
        QuitUtil.QuitApplication();
    }
}
