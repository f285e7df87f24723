/*
 * Builds the tools for the player's whole state: resetting, synchronising, copying it, and keeping
 * or exchanging saved players. Elements puts its list together from Changes and KeptOnes, which
 * are both left out while a battle runs, so that only copying and the description remain. Reset
 * blocks the taps first and leaves the rest to End, whereas UnlockProfile works through its loops
 * at once and then refreshes the menus.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>Replaces, copies and explains the player's whole state.</summary>
public sealed class DebugPlayerPanel : DebugPanel
{
    /// <summary>
    /// Built once, by the first Describe, from the services, player, data and settings of that
    /// moment, then used for each later description.
    /// </summary>
    private DebugData? _data;
    private string _name = "";

    public override string Name => "Player";
    public override int Order => 5;

    public override IEnumerable<DebugElement> Elements =>
    [
        .. IsInBattle ? [] : Changes,
        new DebugButton("Copy the player's state", () => Copy(Local.GetState())), new DebugButton("Copy the saved file", () => Copy(Local.ReadSavedState())) { Note = "As it lies on the disk" },
        new DebugButton("Copy how the game is", () => Copy(Describe())),
        .. IsInBattle ? [] : KeptOnes,
        new DebugHeading("How the game is"), new DebugText(Describe),
    ];

    private IEnumerable<DebugElement> Changes =>
    [
        new DebugButton("Reset progress", Reset) { Question = "Do you want to reset all your progress?", IsDangerous = true },
        new DebugButton("Synchronise", Synchronise) { Note = "Asks the server for the player's state, and begins the menus anew." },
        new DebugButton("Ask for the terms again", Menus.Player.termsOfServiceProgression.Fake_ResetTermsOfService),
        new DebugButton("All that adorns the profile", UnlockProfile) { Note = "Pictures, frames, themes and ornaments." },
        new DebugButton("Cheat clear upgrades", Menus.Player.UpgradeProgression.CheatClearUpgrades),
    ];

    /// <summary>The saved players of this device. A server's player can't be saved there.</summary>
    private IEnumerable<DebugElement> KeptOnes
    {
        get
        {
            // Without a folder or a local backend the section vanishes as a whole, heading
            // included.
            if (Local.Folder is not { } folder || Local.Services.localBackend == null) return [];
            KeptPlayers kept = new(folder);
            // One report with a player's state and two kept names give eight elements: heading,
            // input, keep button, one button for the report, and two for each name. A report's
            // file is read only on the tap.
            return
            [
                new DebugHeading("Kept players"), new DebugInput("Name", () => _name, text => _name = text), new DebugButton("Keep this player", () => kept.Keep(Local, _name)),
                .. ReportingTool.List().Where(it => it.PlayerState != null).Select(it => new DebugButton($"Keep the one of {it.Title}", () => kept.Add(it.Title, File.ReadAllText(it.PlayerState!)))),
                .. kept.Names.Select(name => new DebugButton($"Go on as {name}", () => GoOnAs(name, kept)) { Question = $"The game closes now, and begins as {name} the next time. Whoever plays now is kept as {KeptPlayers.Former}, with a number if there is one already.", IsDangerous = true }),
                .. kept.Names.Select(name => new DebugButton($"Forget {name}", () => kept.Remove(name)) { Question = $"Do you want to lose {name} for good?", IsDangerous = true }),
            ];
        }
    }

    private void GoOnAs(string name, KeptPlayers kept)
    {
        try
        {
            // The choice has to succeed before the game quits. If the files can't be written or
            // reached, the exception skips the quitting and its message is shown; other exceptions
            // pass through.
            kept.Choose(Local, name);
            QuitUtil.QuitApplication();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Menus.messagePopup.Get()!.Show(e.Message);
        }
    }

    private void Reset()
    {
        // Has to come before the request, as End hides the spinner again and then either loads the
        // menus anew or shows the error.
        WaitForServer();
        Local.Reset(error => End(error, LoadAnew));
    }

    private void UnlockProfile()
    {
        var player = Menus.Player.playerProgression;
        foreach (var avatar in player.GetAllAvatars()) player.UnlockPlayerAvatarLocally(avatar.avatarId);
        foreach (var frame in KalnVisuals.GetAllFrameIds()) player.UnlockPlayerAvatarFrameLocally(frame);
        foreach (var asset in player.GetPlayerProfileAssetConfigs()) player.CHEAT_UnlockProfileAsset(asset.type, asset.id);
        Menus.Refresh();
    }

    private string Describe() => (_data ??= new(Local.Services, Menus.Player, Local.Data, Menus.Settings, new())).GetDebugString();
    private void Copy(string text) => Menus.viewCommandExecutor.Share(ViewCommandExecutor.ShareMode.Both, text);
}
