/*
 * Runs the scene for live matches and keeps them coming while the services are set to watching.
 * OnStarted gives the services their sources of units, sets up the screen and, while watching,
 * starts a first match. OnFrame then either makes the screen follow the host's choice or, if there
 * is none, tells the player's own new choice. It also times how long no search has been visible
 * and calls StartAnyMatch again. LiveMatchScenes builds the scene and fills the fields that
 * OnStarted relies on.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Lets developers play live matches outside of events.</summary>
public sealed class KalnSyncPvpScene : Behaviour
{
    public KalnUniverse Universe = null!;
    public SyncPvpScreen SyncPvpScreen = null!;
    public UnitRarity UnitRarity = UnitRarity.Rare;

    /// <summary>An asterisk at an end stands for any text.</summary>
    public List<string> BlackList = ["*LootObj*", "*Boss*"];

    /// <summary>All units of the game at their best for one rarity.</summary>
    public List<IUnitModel> GetAvailableUnits() => GetAvailableUnits(UnitRarity);

    private const float SecondsWithoutSearch = 3;

    private float _withoutSearch;

    /// <summary>Starts the next watched match, even if the last search found none, for instance because its board doesn't exist.</summary>
    protected override void OnFrame()
    {
        var (menus, services) = (Globals.Get().menuSystems, LiveMatchServices.Of(Globals.Get()));
        if (services.ChoiceOfHost is { } choice)
        {
            // The host's choice interrupts a guest who is already choosing heroes.
            if (SyncPvpScreen.Follow(choice) && !services.IsWatching)
            {
                // Follow runs even while watching, because it is tested first; only the closing of
                // popups is left out then.
                var isInterrupted = false;
                if (menus.SyncPvpFindMatchPopup is { } finding && finding.IsInstantiated() && !finding.Get()!.IsHidden())
                {
                    isInterrupted = true;
                    finding.Get()!.HandleOnCloseTapped();
                }
                if (menus.SyncPvpBattlePreviewPopup is { } heroes && heroes.IsInstantiated() && !heroes.Get()!.IsHidden())
                {
                    isInterrupted = true;
                    heroes.Get()!.AnimateHide();
                }
                if (isInterrupted) services.ViewCommandExecutor.ShowSimpleMessagePopup(text => text.Show("UI/SyncPvpScreen_HostChoosesAnew"));
            }
        }
        else if (SyncPvpScreen.TakeNewChoice() is { } own) services.TellChoice(own);
        // Loading or a visible search sets the time back to zero, so only an unbroken wait counts.
        // With frames of 0.5 seconds the sixth brings it to 3, which is not yet enough, and the
        // seventh to 3.5, which starts a match.
        if (!services.IsWatching || Loader.IsLoading() || menus.SyncPvpFindMatchPopup is { } search && search.IsInstantiated() && !search.Get()!.IsHidden()) _withoutSearch = 0;
        else if ((_withoutSearch += Clock.RealDelta) > SecondsWithoutSearch)
        {
            // Zeroed before the attempt, so that a failed one is repeated after another full wait
            // instead of in the next frame.
            _withoutSearch = 0;
            menus.PopupOnTop?.AnimateHide();
            StartAnyMatch(services);
        }
    }

    public static void GetUnitsSortedByFaction(List<IUnitModel> availableUnits)
    {
        // The sorted copy is complete before the list is cleared, since the query reads from that
        // list. Order is stable, so units that compare as equal keep their order.
        // SortUnitsByFaction sorts downwards, which puts "B1" before "A1".
        List<IUnitModel> sorted = [.. availableUnits.Order(Comparer<IUnitModel>.Create(SortUnitsByFaction))];
        availableUnits.Clear();
        availableUnits.AddRange(sorted);
    }

    /// <summary>IDs begin with the faction.</summary>
    public static int SortUnitsByFaction(IUnitModel a, IUnitModel b) => string.Compare(b.Id, a.Id, StringComparison.InvariantCulture);

    protected override void OnStarted()
    {
        Universe.InitializeVisualization();
        var globals = Globals.Get();
        var (player, services) = (globals.userProgression, LiveMatchServices.Of(globals));
        // Both functions have to be set before StartAnyMatch, which calls GetUnits. The filter
        // keeps machines of war out of the random heroes.
        services.GetUnits = rarity => GetAvailableUnits(rarity).FindAll(unit => !unit.IsMachineOfWar());
        services.GetMachineOfWarUnits = rarity => GetAvailableUnits(rarity).FindAll(unit => unit.IsMachineOfWar());
        SyncPvpScreen.Init(globals.menuSystems);
        SyncPvpScreen.Init(
            player.playerProgression, player.SyncPvpProgression, services.ViewCommandExecutor, services.SynchronousNetwork, Answers.Create<IGameServices>((_, _) => services.UserId), services.BuildSettings,
            globals.gameConfigData.gameConfigDto, Universe, () => { });
        SyncPvpScreen.Show(showBackButton: false);
        if (services.OwnChoice is { } last) SyncPvpScreen.Choose(last);
        if (services.IsWatching) StartAnyMatch(services);
    }

    /// <summary>Starts a match with random rules that have a board, and with random heroes.</summary>
    private void StartAnyMatch(LiveMatchServices services)
    {
        // With no WatchedRules the key is compared with itself, so all playable rules remain. Each
        // pair of rules and board is one entry: rules with three boards are drawn three times as
        // often as rules with one.
        var boards = SyncPvpScreen.AvailableBoards!.Where(rules => SyncPvpBattle.CanBePlayed(rules.Key) && rules.Key == (services.WatchedRules ?? rules.Key))
            .SelectMany(rules => rules.Value.Select(board => (Rules: rules.Key, board.Board.BoardId))).ToArray();
        // Without a board nothing is started, and OnFrame tries again after its wait.
        if (boards.Length == 0) return;
        Random random = new(KalnCore.Seeds.Next());
        var (ruleSet, boardId) = boards[random.Next(boards.Length)];
        var units = services.GetUnits(UnitRarity).ToArray();
        random.Shuffle(units);
        var amount = Globals.Get().userProgression.SyncPvpProgression.GetRequiredUnitAmount(ruleSet);
        services.ViewCommandExecutor.ShowFindSyncPvpEventMatchPopup(
            [.. units.Take(amount)], null, "", false, SyncPvpMatchType.Unranked, UnitRarity, false, false,
            new() { OverwrittenRuleSet = ruleSet, OverwrittenMapId = boardId, OverwrittenBankTime = 60, OverwrittenTurnTime = 60 });
    }

    private List<IUnitModel> GetAvailableUnits(UnitRarity rarity)
    {
        var progression = Globals.Get().unitProgression;
        List<IUnitModel> units = [];
        // New models are built from the IDs, so the result holds no entries of the collection that
        // is disposed here.
        using (var all = progression.GetAllUnitsAndMachines())
        {
            foreach (var unit in all)
                if (!SandboxScreen.IsBlacklisted(unit.Id, BlackList, blackListPowerUps: true)) units.Add(new HotseatUnitModel(unit.Id, progression, rarity));
        }
        GetUnitsSortedByFaction(units);
        return units;
    }
}

internal static class LiveMatchScenes
{
    [SceneRecipe(nameof(KalnScene.KalnSyncPvp))]
    internal static void Build()
    {
        var main = new SceneObject("Main").Add<KalnSyncPvpScene>();
        main.Universe = Globals.Get().currentKalnUniverse;
        main.SyncPvpScreen = new SceneObject("SyncPvp", typeof(RectTransform)).Add<SyncPvpScreen>();
    }
}
