using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Replaces, copies and explains the player's whole state.</summary>
public sealed class DebugPlayerPanel : DebugPanel
{
    private DebugData? _data;

    public override string Name => "Player";
    public override int Order => 5;
    public override bool IsThere => !IsInBattle;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugButton("Reset progress", () => Local.Reset(error => End(error, LoadAnew))) { Question = "Do you want to reset all your progress?", IsDangerous = true },
        new DebugButton("Synchronise", () => Local.AfterNextSync(error => End(error, LoadAnew))) { Note = "Asks the server for the player's state, and begins the menus anew." },
        new DebugButton("Ask for the terms again", Menus.Player.termsOfServiceProgression.Fake_ResetTermsOfService),
        new DebugButton("Clear all upgrades", Menus.Player.UpgradeProgression.CheatClearUpgrades),
        new DebugButton("Copy the player's state", () => Copy(GetState())), new DebugButton("Copy how the game is", () => Copy(Describe())),
        new DebugHeading("How the game is"), new DebugText(Describe),
    ];

    private string GetState()
    {
        var state = JObject.FromObject(Local.Data);
        // Whoever has the code has the account.
        state.Remove(nameof(UserProgressionData.transferCode));
        return state.ToString();
    }

    private string Describe() => (_data ??= new(Local.Services, Menus.Player, Local.Data, Menus.Settings, new())).GetDebugString();
    private void Copy(string text) => Menus.viewCommandExecutor.Share(ViewCommandExecutor.ShareMode.Both, text);
}
