/*
 * Brings a made-up player into named situations of the machines of war event and opens the menu
 * that belongs to each. Each state starts the event anew through Begin, directly or by way of
 * BeginRun, so none depends on another having run before. The situations come from the real
 * progression calls, whose order matters: first the event, then the machine, then a run, then its
 * battles. Where a state changes data after Begin has opened the screen, it refreshes the menus or
 * opens a popup on top.
 */
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The machines of war event, from the choice of a machine to a battle of the run.</summary>
public sealed class MachinesOfWarPage : MenuPage
{
    public const string Choice = "Choice", Confirm = "Last question", Tiers = "Tiers", Battle = "Before a battle", Locked = "A battle that is still closed", Raid = "Before a raid", Over = "A run is over",
        Many = "More machines than fit";

    public override string Name => "machinesofwar";

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Choice, menus => Begin(menus, isChosen: false)),
        (Confirm, menus =>
        {
            Begin(menus, isChosen: false);
            // Takes the first machine on offer, so the event's content must have at least one.
            menus.MachinesOfWarConfirmation.Execute(menus.Player.UnitProgression.GetUnit(Event.GetSelectableUnits()[0].unitId!), menus.Refresh);
        }),
        (Tiers, menus =>
        {
            Begin(menus, isChosen: true);
            Win(Player, 3);
            // Ending the run leaves the machine chosen and the three wins behind it, so the tiers
            // are seen with progress but without a run.
            Event.EndRun();
            menus.Refresh();
        }),
        (Battle, menus => BeginRun(menus, node: 0, won: 0)),
        (Locked, menus => BeginRun(menus, node: 8, won: 0)),
        (Raid, menus =>
        {
            Begin(menus, isChosen: true);
            Win(Player, 1);
            Event.EndRun();
            // A second run after one with a win. A new Begin would start the event over, so it is
            // left out; Win with 0 battles only starts the run.
            BeginRun(menus, node: 0, won: 0, isNew: false);
        }),
        (Many, menus =>
        {
            Begin(menus, isChosen: false);
            // Heroes replace machines that the content does not have yet.
            var heroes = Player.Progression.UnitProgression.GetUnlockedUnits().Where(unit => !unit.IsMachineOfWar()).Take(2);
            // Adds to the event's own list, which the selection reads. The heroes borrow factions,
            // version and tiers from the first machine, so at least one must be configured. With
            // two machines this makes four cards, one more than fits.
            if (Event.GetVisibleLiveEvent(out _, out var module) && module.mowConfig?.mows is [var first, ..] machines)
                machines.AddRange(heroes.Select(hero => new MowEventTrackConfigDto { unitId = hero.Id, visualId = hero.Id, allowedFactions = first.allowedFactions, eventVersion = first.eventVersion, tiers = first.tiers }));
            // Begin has already drawn the screen with the shorter list.
            menus.Refresh();
        }),
        ("A machine has changed since it was last played", menus =>
        {
            Begin(menus, isChosen: false);
            var machine = Event.GetSelectableUnits()[0].unitId!;
            // Must precede Execute, which asks whether the notice is due and would otherwise go
            // straight to the question.
            if (Event.GetVisibleLiveEvent(out _, out var module)) module.eventProgress = [new() { unitId = machine, tiers = [], showUpdatedPopup = true }];
            menus.MachinesOfWarConfirmation.Execute(menus.Player.UnitProgression.GetUnit(machine), menus.Refresh);
        }),
        (Over, menus =>
        {
            Begin(menus, isChosen: true);
            // The status is simply passed in, so no run has to be lost for it. The machine chosen
            // by Begin is needed, as the popup stays away without one.
            menus.MachinesOfWarConfirmation.TryExecuteEndedRun(RunStatus.NotEnoughUnitsLeft, () => { });
        }),
    ];

    private IMachinesOfWarEventProgression Event => Player.Progression.MachinesOfWarEventProgression;

    private void Begin(MenuSystems menus, bool isChosen)
    {
        // The event has to be running before a machine can be selected, and the screen opens last
        // so that it shows the finished state.
        Grow();
        MadeUpPlayer.BeginLiveEvent(Player, "machines", 2);
        if (isChosen) Event.SelectUnit(Event.GetSelectableUnits()[0].unitId!, null);
        Player.Services.Settle();
        menus.viewCommandExecutor.ToMachinesOfWarEvent(true);
    }

    private void BeginRun(MenuSystems menus, int node, int won, bool isNew = true)
    {
        if (isNew) Begin(menus, isChosen: true);
        Win(Player, won);
        // The tier is always the first one, index 0. The node is opened whatever its state, which
        // is how node 8 without any wins shows a closed battle.
        menus.viewCommandExecutor.ShowMachinesOfWarEventBattlePreviewPopup(0, node, menus.MachinesOfWarMap.SaveBeforeBattleData, menus.MachinesOfWarMap);
    }

    /// <summary>Begins a run in the first tier and wins its first battles with all stars. Enhancements between them are taken.</summary>
    public static void Win(LocalPlayer player, int battles)
    {
        var progression = player.Progression.MachinesOfWarEventProgression;
        // An ongoing run is continued, so calls can follow each other; with 0 battles this only
        // makes sure that there is a run.
        if (progression.GetCurrentTier() == null) progression.StartRun(0, null);
        player.Services.Settle();
        for (var i = 0; i < battles; i++)
        {
            // Searches again after each one taken, as that can change which nodes are available.
            // The loop ends only because Take uses up the node it is given.
            while (progression.GetAllMapNodes(0).Find(it => it.MapNodeType == MapNodeType.incursionEnhancement && progression.GetNodeState(it.NodeIndex) == MachineOfWarMapNodeState.Available) is { } gift)
                Take(progression, gift.NodeIndex);
            // When no battle is available any more, fewer are won than asked for.
            if (progression.GetAllMapNodes(0).Find(it => it.MapNodeType == MapNodeType.incursionBattle && progression.GetNodeState(it.NodeIndex) == MachineOfWarMapNodeState.Available) is not { } node) return;
            // Each battle needs its own id, and start and completion must get the same object.
            TempBattleData battle = new();
            battle.GenerateNewBattleId();
            progression.StartBattle(node.NodeIndex, battle);
            // Only the first battle of a call is a lightning victory: of three battles, one is and
            // two are not.
            progression.CompleteBattle(
                new(battle, Placeholder.Of<KalnBattle.IBattleStatisticQuery>(), [], [], []), BattleOutcome.Win, false, progression.GetCurrentLiveEventId()!.Value, node.NodeIndex, 0, 3, hasLightningVictory: i == 0);
        }
        player.Services.Settle();
    }

    private static void Take(IMachinesOfWarEventProgression progression, int node)
    {
        // Up to two heroes; the list is shorter when fewer are available.
        List<string> heroes = [.. progression.GetAvailableUnits(0, null).Select(unit => unit.UnitModel.Id).Take(2)];
        // A node without a configuration also ends up in the default case.
        switch (progression.GetEnhancementConfig(0, node)?.Type)
        {
            case MachineOfWarEventEnhancementType.Heal: progression.ApplyHealEnhancement(heroes, 0, node); break;
            case MachineOfWarEventEnhancementType.Resurrect: progression.ApplyResurrectEnhancement(heroes, 0, node); break;
            default: progression.ApplyGenericEnhancement(heroes, 0, node); break;
        }
    }
}
