using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Lets developers fight live matches outside any event.</summary>
public sealed class KalnSyncPvpScene : Behaviour
{
    public KalnUniverse Universe = null!;
    public SyncPvpScreen SyncPvpScreen = null!;
    public UnitRarity UnitRarity = UnitRarity.Rare;

    /// <summary>A star at an end stands for any letters.</summary>
    public List<string> BlackList = ["*LootObj*", "*Boss*"];

    /// <summary>Everybody that the game knows, as good as they get at one rarity.</summary>
    public List<IUnitModel> GetAvailableUnits() => GetAvailableUnits(UnitRarity);

    private const float SecondsWithoutSearch = 3;

    private float _withoutSearch;

    /// <summary>Who watches goes on also after a search that led to no match, such as one for a board that does not exist.</summary>
    protected override void OnFrame()
    {
        var (menus, services) = (Globals.Get().menuSystems, LiveMatchServices.Of(Globals.Get()));
        if (services.ChoiceOfHost is { } choice)
        {
            // Whoever has begun to choose heroes for another match reads it first.
            if (SyncPvpScreen.Follow(choice))
            {
                if (menus.SyncPvpFindMatchPopup is { } finding && finding.IsInstantiated() && !finding.Get()!.IsHidden()) finding.Get()!.HandleOnCloseTapped();
                if (menus.SyncPvpBattlePreviewPopup is { } heroes && heroes.IsInstantiated() && !heroes.Get()!.IsHidden()) heroes.Get()!.AnimateHide();
            }
        }
        else if (SyncPvpScreen.TakeNewChoice() is { } own) services.TellChoice(own);
        if (!services.IsWatching || Loader.IsLoading() || menus.SyncPvpFindMatchPopup is { } search && search.IsInstantiated() && !search.Get()!.IsHidden()) _withoutSearch = 0;
        else if ((_withoutSearch += Clock.RealDelta) > SecondsWithoutSearch)
        {
            _withoutSearch = 0;
            menus.PopupOnTop?.AnimateHide();
            StartAnyMatch(services);
        }
    }

    public static void GetUnitsSortedByFaction(List<IUnitModel> availableUnits)
    {
        List<IUnitModel> sorted = [.. availableUnits.Order(Comparer<IUnitModel>.Create(SortUnitsByFaction))];
        availableUnits.Clear();
        availableUnits.AddRange(sorted);
    }

    /// <summary>Ids begin with the faction.</summary>
    public static int SortUnitsByFaction(IUnitModel a, IUnitModel b) => string.Compare(b.Id, a.Id, StringComparison.InvariantCulture);

    protected override void OnStarted()
    {
        Universe.InitializeVisualization();
        var globals = Globals.Get();
        var (player, services) = (globals.userProgression, LiveMatchServices.Of(globals));
        services.GetUnits = rarity => GetAvailableUnits(rarity).FindAll(unit => !unit.IsMachineOfWar());
        services.GetMachineOfWarUnits = rarity => GetAvailableUnits(rarity).FindAll(unit => unit.IsMachineOfWar());
        SyncPvpScreen.Init(globals.menuSystems);
        SyncPvpScreen.Init(
            player.playerProgression, player.SyncPvpProgression, services.ViewCommandExecutor, services.SynchronousNetwork, Answers.Create<IGameServices>((_, _) => services.UserId), services.BuildSettings,
            globals.gameConfigData.gameConfigDto, Universe, () => { });
        SyncPvpScreen.Show(showBackButton: false);
        if (services.IsWatching) StartAnyMatch(services);
    }

    /// <summary>By any rules for which there is a board, with heroes that are drawn.</summary>
    private void StartAnyMatch(LiveMatchServices services)
    {
        var boards = SyncPvpScreen.AvailableBoards!.Where(rules => SyncPvpBattle.CanBePlayed(rules.Key) && rules.Key == (services.WatchedRules ?? rules.Key))
            .SelectMany(rules => rules.Value.Select(board => (Rules: rules.Key, board.Board.BoardId))).ToArray();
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
