/*
 * Prepares the preview of one battle and carries out what its buttons ask for. Execute reads the
 * event's state, derives the play state and from it the raid state, and gives the popup callbacks
 * that keep these values. Turning to a neighbour runs Execute again, so that everything is read
 * anew. Starting a battle or raiding first describes the present state and hands it to the save
 * callback, because the event's progress changes afterwards.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.MachinesOfWarEventBattlePreviewPopup;
using static KalnClient.MachinesOfWarEventBattleData;
using BeforeBattleData = KalnClient.ShowMachinesOfWarCampaignViewCommand.BeforeBattleData;

namespace KalnClient;

/// <summary>Shows the preview of a battle in a machine's run. From there the player goes into the battle or to a raid.</summary>
public sealed class ShowMachinesOfWarEventBattlePreviewPopupCommand(MenuSystems menus)
{
    /// <summary>
    /// This number is for display. Whether the player can pay is decided by
    /// HasEnoughTicketsToRaidLocation in GetRaidButtonState, so a change here does not change that
    /// condition.
    /// </summary>
    private const int RaidCost = 1;
    private const string Flyout = "UI/MoW_Event_BPP_Flyout_";

    private UserProgression Player => menus.Player;
    private IMachinesOfWarEventProgression Event => menus.Player.MachinesOfWarEventProgression;

    /// <param name="node">The node on the map, or the battle's index in a tier without a map.</param>
    /// <param name="map">The command that shows the changes after a raid.</param>
    /// <param name="save">Called with the present state when a battle or a raid begins.</param>
    public void Execute(int tier, int node, Action<BeforeBattleData> save, ShowMachinesOfWarCampaignViewCommand map, Action? onBack, Action? onClose)
    {
        // Without a configuration nothing is shown, and a popup that is already open stays as it
        // is.
        if (Event.GetBattleConfig(tier, node) is not { } config) return;
        var (units, state) = (Player.UnitProgression, Event.GetBattleProgress(tier, node));
        // Dead heroes are dropped here, so they count neither for the player's power nor for the
        // least number of heroes that GetPlayButtonState asks for.
        var eligible = Event.GetAvailableUnits(tier, null).FindAll(unit => !unit.IsDead());
        var places = Math.Min(config.spawnpoints, MostUnits);
        var (enemies, machine) = GetEnemies(tier, node);
        // Dead enemies add no power. The enemy machine counts whenever there is one, without a
        // look at its health, since GetEnemies gives it a health of 0 before a run.
        var enemyPower = enemies.Where(enemy => !enemy.IsDead()).Sum(enemy => enemy.Power) + (machine?.Power ?? 0);
        // Only the strongest heroes are counted, as many as there are places.
        var playerPower = eligible.Select(unit => unit.Power).OrderDescending().Take(places).Sum();
        // The player's own machine takes none of the places. With 5 places the sum is the five
        // strongest living heroes plus the machine.
        if (Event.GetChosenUnit() is { Length: > 0 } own) playerPower += MachinesOfWarCommandHelper.GetMachineOfRun(units, own).GetPower();
        var (previous, next) = GetNeighbours(tier, node);
        var play = GetPlayButtonState(tier, node, state?.MapNodeState ?? MachineOfWarMapNodeState.Unknown, eligible.Count);
        // The star and ticket checks are reached only with an enabled play button and an existing
        // level. Stars are checked before tickets.
        var raid = GetRaidButtonState(play, state?.BattleLevelProgress.level);

        // The callbacks keep the play and raid states computed above, so a tap is judged by what
        // the popup shows. The difficulty multiplier is a percentage: an enemy power of 2000 with
        // a multiplier of 150 is compared as 3000.
        menus.machinesOfWarPreview.Get()!.Show(new(
            anchor => Play(tier, node, play, anchor, save, () => Turn(node)), (anchor, rewards) => Raid(tier, node, raid, anchor, rewards, save, map), onBack, onClose,
            () => Turn(previous), () => Turn(next), anchor => menus.TooltipManager?.ShowCharacterRestrictionForMachinesOfWarEvent(anchor, units, Event, null, showHealth: true, tier), (enemies, machine),
            MachinesOfWarCommandHelper.GetRewards(Event, tier, node), tier, config.battleId ?? "", Event.GetTierRarity(tier), state?.BattleLevelProgress.level?.stars ?? 0, places, playerPower, enemyPower,
            units.GetDifficultyIndexForPower(enemyPower * config.difficultyMultiplier / 100, playerPower), config.lightningVictory ?? 0,
            state?.BattleLevelProgress.level?.lightningVictory == true, RaidCost, previous != null, next != null, eligible.Count, IsOnlineOnly: true, play, raid));

        // Null means that there is no neighbour, and nothing happens. Play also gets this
        // function, with the same node, to show the preview again after a cheat.
        void Turn(int? to)
        {
            if (to is { } other) Execute(tier, other, save, map, onBack, onClose);
        }
    }

    /// <summary>Before the run begins all enemies have their full health.</summary>
    private (List<UnitModelWithHealth>, UnitModelWithHealth?) GetEnemies(int tier, int node)
    {
        // During a run the event knows the health that earlier fights have left. Before it there
        // are just configured units, which are wrapped with full health below.
        if (Event.IsRunStarted(tier)) return Event.GetEnemyUnitsForBattle(tier, node);
        var (enemies, machine) = Event.GetConfiguredEnemyUnitsForBattle(tier, node);
        return (enemies.ConvertAll(enemy => new UnitModelWithHealth(enemy, enemy.GetStats().Health, isNpc: true)), machine == null ? null : new(machine, 0, isNpc: true));
    }

    /// <summary>
    /// On a map the event names the neighbours. Without a map one can't page back past the current
    /// battle: with 15 battles and index 3 current, battle 5 has the neighbours 4 and 6, battle 3
    /// has none before it, and battle 14 has none after it.
    /// </summary>
    private (int? Previous, int? Next) GetNeighbours(int tier, int node)
    {
        if (Event.IsV2()) return (Event.GetPreviousBattleConfigV2(tier, node)?.NodeIndex, Event.GetNextBattleConfigV2(tier, node)?.NodeIndex);
        return (node > 0 && node > (Event.GetCurrentBattleIndex(tier) ?? 0) ? node - 1 : null, node < Event.GetAllBattleConfigs(tier).Count - 1 ? node + 1 : null);
    }

    /// <summary>The state of the button. When several things prevent a battle, the first one is told.</summary>
    private PlayButtonState GetPlayButtonState(int tier, int node, MachineOfWarMapNodeState state, int eligibleUnits)
    {
        if (!Event.IsRunStarted(tier)) return PlayButtonState.DisabledNoActiveRun;
        if (state == MachineOfWarMapNodeState.Discarded) return PlayButtonState.DisabledLockedPath;
        // A run in which no current battle is known counts as standing at the first one.
        var current = Event.GetCurrentBattleIndex(tier) ?? 0;
        // On a map the next node may be something else than the next battle.
        var isDue = Event.IsV2() ? state == MachineOfWarMapNodeState.Available : node == current;
        // Without a map the index decides: with battle 3 current, 5 is not reached and 2 is
        // already played. On a map the node's own state decides, and what is neither available,
        // discarded nor unreached counts as played.
        if (!isDue) return state == MachineOfWarMapNodeState.NotReached || !Event.IsV2() && node > current ? PlayButtonState.DisabledNotReached : PlayButtonState.DisabledAlreadyPlayed;
        return eligibleUnits < LeastUnits ? PlayButtonState.DisabledNotEnoughUnits : PlayButtonState.Enabled;
    }

    /// <summary>Only battles that were won with all stars in an earlier run can be raided.</summary>
    private RaidButtonState GetRaidButtonState(PlayButtonState play, CampaignLevelPlayerStateDto? level) => play switch
    {
        PlayButtonState.DisabledNotReached => RaidButtonState.DisabledNotReached,
        PlayButtonState.DisabledAlreadyPlayed => RaidButtonState.DisabledAlreadyPlayed,
        PlayButtonState.DisabledLockedPath => RaidButtonState.DisabledLockedPath,
        PlayButtonState.Enabled when level != null => level.stars < CampaignProgression.MAX_STARS ? RaidButtonState.DisabledNotEnoughStars
            : Event.HasEnoughTicketsToRaidLocation() ? RaidButtonState.Enabled : RaidButtonState.DisabledNotEnoughRaidTickets,
        _ => RaidButtonState.DisabledNoActiveRun,
    };

    private void Play(int tier, int node, PlayButtonState state, SceneObject anchor, Action<BeforeBattleData> save, Action showAgain)
    {
        // The cheat skips just the lock of a battle that is not reached yet. Other reasons are
        // told even in cheat mode.
        if (state == PlayButtonState.DisabledNotReached && menus.Settings.IsCheatModeEnabled())
        {
            menus.FlyoutManager.ShowCheatOverrideMessage(() => OnCheatUnlockBattleTapped(node, showAgain));
            return;
        }
        if (WhyNoBattle(state) is { } reason)
        {
            menus.FlyoutManager.ShowGenericMessage(reason, anchor);
            return;
        }
        menus.machinesOfWarPreview.Get()!.ImmediatelyHide();
        // The data is made before anything is saved, so a battle that can't begin leaves no saved
        // state behind.
        if (CreateBattleData(tier, node) is not { } battle) return;
        // This has to happen before the match starts, because Describe reads the live progress,
        // which the battle may change.
        save(Describe(tier, node, isRaid: false));
        menus.Battles!.StartMachinesOfWarEventMatch(battle);
    }

    /// <summary>
    /// The popup on screen still holds the states from before the cheat, so showAgain has to run
    /// Execute anew to unlock the button.
    /// </summary>
    private void OnCheatUnlockBattleTapped(int node, Action showAgain)
    {
        Event.Cheat_ForwardToBattle(node);
        menus.Refresh();
        // If the player has closed the preview meanwhile, it is not shown again.
        if (!menus.machinesOfWarPreview.Get()!.IsHidden()) showAgain();
    }

    private void Raid(int tier, int node, RaidButtonState state, SceneObject anchor, Transform rewards, Action<BeforeBattleData> save, ShowMachinesOfWarCampaignViewCommand map)
    {
        if (WhyNoRaid(state) is { } reason)
        {
            menus.FlyoutManager.ShowGenericMessage(reason, anchor);
            return;
        }
        // Taken before the raid, since stars and shards read afterwards could already include its
        // result.
        var before = Describe(tier, node, isRaid: true);
        var isRaided = menus.viewCommandExecutor.RaidMachinesOfWarEventLocation(tier, node, rewards);
        if (isRaided)
        {
            save(before);
            menus.FlyoutManager.ShowGenericMessage("UI/RaidRewardsScreen_TitleText", anchor);
        }
        // The popup closes and the map is shown whether or not the raid succeeded. After a success
        // the earlier state is already saved at this point, so the map can use it.
        menus.machinesOfWarPreview.Get()!.HandleOnCloseTapped();
        map.Execute(tier);
    }

    /// <summary>
    /// Null means that the battle can begin. The switch binds more tightly than the plus, so
    /// DisabledNotReached gives "UI/MoW_Event_BPP_Flyout_NotReached". States that are not listed
    /// end in the locked path text.
    /// </summary>
    internal static string? WhyNoBattle(PlayButtonState state) => state == PlayButtonState.Enabled ? null : Flyout + state switch
    {
        PlayButtonState.DisabledNotReached => "NotReached", PlayButtonState.DisabledAlreadyPlayed => "AlreadyPlayed", PlayButtonState.DisabledNoActiveRun => "NoActiveRun",
        PlayButtonState.DisabledNotEnoughUnits => "NotEnoughUnits", _ => "DisabledLockedPath",
    };

    /// <summary>
    /// Works like WhyNoBattle, but a missing run has a text of its own for raids.
    /// </summary>
    internal static string? WhyNoRaid(RaidButtonState state) => state == RaidButtonState.Enabled ? null : Flyout + state switch
    {
        RaidButtonState.DisabledNotReached => "NotReached", RaidButtonState.DisabledAlreadyPlayed => "AlreadyPlayed", RaidButtonState.DisabledNoActiveRun => "Raid_NoActiveRun",
        RaidButtonState.DisabledNotEnoughStars => "NotEnoughStars", RaidButtonState.DisabledNotEnoughRaidTickets => "NotEnoughRaidTickets", _ => "DisabledLockedPath",
    };

    /// <summary>The present state of a battle.</summary>
    public BeforeBattleData Describe(int tier, int node, bool isRaid)
    {
        // A battle without progress counts as 0 stars. The node's state is filled in only for a
        // tier with a map.
        var state = Event.GetBattleProgress(tier, node);
        return new(
            node, state?.BattleLevelProgress.level?.stars ?? 0, Player.resourceProgression.GetResourceAmount(ResourceCategory.Shards, Event.GetChosenUnit() ?? ""),
            Event.GetStarProgress(tier).Stars ?? 0, Event.IsV2() ? state?.MapNodeState : null, isRaid);
    }

    /// <returns>Null when the event is over or there is no such battle.</returns>
    public MachinesOfWarEventBattleData? CreateBattleData(int tier, int node)
    {
        // The result is also null when the battle has no board or no machine is chosen. Play then
        // starts no match.
        if (Event.GetCurrentLiveEventId() is not { } liveEvent || Event.GetBattleConfig(tier, node) is not { boardId: { } board } config || Event.GetChosenUnit() is not { Length: > 0 } machine) return null;
        var (enemies, enemyMachine) = Event.GetEnemyUnitsForBattle(tier, node);
        // All available heroes are handed over, dead ones included, unlike in Execute. The rest is
        // passed as a function, so it is computed for the heroes it is called with.
        return new(
            liveEvent, node, tier, Event.GetAvailableUnits(tier, null), Event.GetAvailableUnits(machine, capByRarity: null), it => GetHealthAfterRest(it)!, enemies, enemyMachine!, board, config.spawnPointsSet,
            Event.GetTierRarity(tier), config.lightningVictory ?? 0);
    }

    /// <summary>The heroes' health after the run's enhancements have regenerated it at the start of a battle.</summary>
    /// <returns>Null when the run has no such enhancement.</returns>
    private Dictionary<string, int>? GetHealthAfterRest(List<UnitModelWithHealth> heroes)
    {
        Dictionary<string, int>? rested = null;
        foreach (var gift in Event.GetActiveEnhancements().Values)
        {
            // Skips enhancements of another type, those without an ability, and those whose
            // ability has no health percentage.
            if (gift.Config is not { Type: MachineOfWarEventEnhancementType.Regeneration, AbilityId: { } ability }
                || Player.UnitProgression.GetAbilityConfig(ability, new KalnBattle.AbilityState(1, 1))?.TryGetNumberConstant(AbilityConstantType.hpPct, out var percentage) != true) continue;
            // The first matching enhancement copies the heroes' health, and later ones add to that
            // copy. With 150 of 200 health, 10 percent and a stack of 2, a hero gets 10 * 2 * 200
            // / 100 = 40 and has 190; the same again stops at 200. The units themselves are not
            // changed. Ids must be unique, or ToDictionary throws.
            rested ??= heroes.ToDictionary(hero => hero.UnitModel.Id, hero => hero.RemainingHealth);
            foreach (var hero in heroes)
                rested[hero.UnitModel.Id] = Math.Min(hero.MaxHealth, rested[hero.UnitModel.Id] + percentage * gift.Stack * hero.MaxHealth / 100);
        }
        return rested;
    }
}
