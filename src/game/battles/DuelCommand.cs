using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln;

public sealed class DuelCommand : WindowCommand
{
    public override string Name => "duel";
    public override string Help => "lets you fight a live match, turn by turn against the clock, with the computer or with somebody at a second window";
    [Option("waits for a second player, who starts ./play duel --join on this machine")] public bool Host { get; set; }
    [Option("meets the player of ./play duel --host")] public bool Join { get; set; }

    [Option("lets the computer play for you too, one match after the other")] public bool Watch { get; set; }

    [Option("by which rules, with --watch: boosts, draft, territories or boosts-infested; any of them without it", "RULES")] public SyncPvpRuleSet? Rules { get; set; }

    [Option("shows the developers' panel and buttons")] public bool Cheats { get; set; }

    public override int Run()
    {
        if (Host && Join) throw new CommandException("--host and --join exclude each other");
        if (Rules is not null && !Watch) throw new CommandException("--rules needs --watch");
        if (Rules is { } rules && !SyncPvpBattle.CanBePlayed(rules)) throw new CommandException("--rules takes boosts, draft, territories or boosts-infested");
        return base.Run();
    }

    private const float SecondsOfResult = 6;

    /// <summary>The name and times from before the last duel. The name was typed by the player or drawn for him.</summary>
    /// <param name="IsFighting">Whether a match is going on.</param>
    private sealed record Typed(string? Name, string? TurnSeconds, string? BankSeconds, bool IsFighting = false);

    /// <summary>The file for what the player types. Somebody who tries a duel alone has two windows, so host and guest have separate files and names.</summary>
    private string TypedFile => Host ? "duel-host.json" : Join ? "duel-guest.json" : "duel.json";

    /// <summary>Restores and saves what the player types. Nothing else about the player of a duel is saved.</summary>
    private void RememberTyped(World world, LocalPlayer player)
    {
        var names = player.Progression.playerProgression;
        var known = SaveLoad.LoadJson<Typed>(TypedFile);
        if (known is { Name: { } name }) names.ChangeName(name);
        Preferences.Set(SyncPvpScreen.TurnTimeKey, known?.TurnSeconds);
        Preferences.Set(SyncPvpScreen.TimeBankKey, known?.BankSeconds);
        // A name that is drawn here is written as well, so that opponents know the player again.
        names.SetDefaultPlayerNameIfNeeded();
        var hasLeft = known?.IsFighting == true;
        world.FrameEnded += () =>
        {
            if (hasLeft && !Loader.IsLoading() && SceneObject.FindAll<SyncPvpScreen>().Length > 0)
            {
                hasLeft = false;
                Globals.Get().menuSystems.viewCommandExecutor.ShowSimpleMessagePopup(Join ? "UI/SyncPvpScreen_HasLeft" : "UI/SyncPvpScreen_HasEnded");
            }
            var now = Read();
            if (now == known) return;
            known = now;
            // When the disk is full, the player has to type it again next time.
            try { SaveLoad.SaveJson(TypedFile, known); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { Log.Write(LogKind.Warning, $"{TypedFile} cannot be written: {e.Message}"); }
        };

        Typed Read() => new(names.GetName(), Preferences.Get(SyncPvpScreen.TurnTimeKey), Preferences.Get(SyncPvpScreen.TimeBankKey), RunningBattle.IsBattleActive && SceneObject.FindAll<SyncPvpBattleEndScreen>().Length == 0);
    }

    protected override void Open(World world)
    {
        var content = new ContentBattleSource().Content;
        LocalPlayer player = new(content, null);
        if (!Hidden && !Watch) RememberTyped(world, player);
        BattleScene.Open(KalnScene.KalnSyncPvp, content, player.Progression);
        try
        {
            var services = LiveMatchServices.Of(Globals.Get(), Join ? LiveMatchOpponent.Host : Host ? LiveMatchOpponent.Guest : LiveMatchOpponent.Computer);
            (services.IsWatching, services.WatchedRules) = (Watch, Rules);
        }
        catch (InvalidOperationException e) { throw new CommandException(e.Message); }
        Globals.Get().settings.SetCheatMode(Cheats);
        world.FrameEnded += player.Update;
        float shown = 0;
        if (Watch) world.FrameEnded += () =>
        {
            AutoBotUtils.TakeFirstOffer();
            // A match that ends early is told in a message, whose only button the back key presses.
            var menus = Globals.Get().menuSystems;
            var isTold = RunningBattle.IsBattleActive && (menus.messagePopup.IsScreenOpened() || menus.genericMessagePopup.IsScreenOpened());
            var results = SceneObject.FindAll<SyncPvpBattleEndScreen>();
            if (!isTold && results.Length == 0) shown = 0;
            else if ((shown += Clock.RealDelta) > SecondsOfResult)
            {
                shown = 0;
                if (isTold) AutoBotUtils.PressBack();
                else results[0].HandleOnBackToMapTapped();
            }
        };
        QuitOnEscape(world, () => SceneObject.FindAll<SyncPvpScreen>().Length > 0);
    }
}
