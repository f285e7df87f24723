/*
 * Runs a battle of the machine-of-war event from the MachinesOfWarEventBattleData passed to the
 * constructor and writes the result back into that same object. The deployment members read heroes
 * and health from it, LoadBattleInternal builds the battle from the enemies still alive, and
 * SendStartBattleGameEvent reports the start to the progression. HandleFinishBattle then stores
 * the remaining health in the data before it reports the outcome. Because _data is shared by all
 * these steps, a later attempt with this object begins with the wounds of the previous one.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A battle in the event of a machine of war, which supports the player's heroes. Both sides keep their wounds for the next battle or attempt.</summary>
public sealed class MachinesOfWarEventGameModeSource : AGameModeSource, IGameModeSource, IGameModeHud
{
    /// <summary>Marks enemies, because the player's own heroes may have the same IDs.</summary>
    private const string PvpUnitPostFix = PvpGameModeSource.PVP_UNIT_POST_FIX;

    /// <summary>The ammunition that the event gives, which is enough for all turns of a battle.</summary>
    private const int LentAmmunition = 20;

    private readonly MachinesOfWarEventBattleData _data;
    /// <summary>
    /// Stays null when no machine was chosen. The unlocked flag, the proposed machine, the unit
    /// list and the battle configuration all accept that.
    /// </summary>
    private readonly IUnitModel? _machine;

    public MachinesOfWarEventGameModeSource(GameModeServices services, MachinesOfWarEventBattleData data) : base(services)
    {
        _data = data;
        // The pattern rejects null and an empty id alike, so the constructor ends here and
        // _machine stays null.
        if (Progression.GetChosenUnit() is not { Length: > 0 } machine) return;
        _machine = MachinesOfWarCommandHelper.GetMachineOfRun(Units, machine);
    }

    private IMachinesOfWarEventProgression Progression => Player.MachinesOfWarEventProgression;
    /// <summary>
    /// Dead enemies are left out, so the value drops between attempts as enemies fall. The enemy
    /// machine is added without a check for death and counts as 0 if there is none.
    /// </summary>
    private int EnemyPower => _data.Enemies.Where(enemy => !enemy.IsDead()).Sum(enemy => enemy.Power) + (_data.MachineOfWarEnemy?.Power ?? 0);

    public override string Name => "MachinesOfWar";
    protected override LiveEventId? VisibleEvent => Progression.GetCurrentLiveEventId();
    public override GameMode BattleGameMode => GameMode.MachinesOfWarEvent;
    public override GameModeOptions Options
    {
        get
        {
            var options = OptionsOfTurns;
            (options.IsSurrenderPunished, options.SurrenderWarning, options.IsAmmunitionLimited) = (true, "UI/PauseMenu_SurrenderFellsHeroes", true);
            return options;
        }
    }

    public override string GetBoardId() => _data.BoardId;
    public override int GetSpawnPointSetIndex() => _data.SpawnPointsSet;
    public override ReplayMetaData GetReplayMetaData() => new() { Mode = BattleGameMode, Data = "" };
    public override bool IsRetryFromPauseMenuEnabled => false;
    public override bool IsSurrenderTreatedAsDefeat => true;
    /// <summary>
    /// Rests on WhyNoRetry alone, so the answer and the reason shown can't contradict each other.
    /// Both read the current health in _data, so heroes who fell in the last battle no longer count
    /// towards LeastUnits once HandleFinishBattle has stored their health.
    /// </summary>
    public override bool CanRetryConsideringCostsAndOtherRequirements() => WhyNoRetry == null;

    /// <summary>When the event is over, no further attempt is possible.</summary>
    public override string? WhyNoRetry => !Progression.HasLiveEventState(LiveEventState.Active) ? Pieces.TermOf(KalnLocalization.LegendaryEvent.EventIsOver)
        : _data.AvailableUnits.Count(unit => !unit.IsDead()) >= MachinesOfWarEventBattleData.LeastUnits ? null
        : ShowMachinesOfWarEventBattlePreviewPopupCommand.WhyNoBattle(MachinesOfWarEventBattlePreviewPopup.PlayButtonState.DisabledNotEnoughUnits);

    public override bool HasLightningVictory => _data.LightningVictoryTurns > 0;
    private MachinesOfWarEventLightningVictory LightningVictory => new(_data.LightningVictoryTurns);
    public override int? GetTurnsNeededForLightningVictory() => LightningVictory.TurnsNeeded(CurrentMatchIndex);
    public override int? GetRemainingTurnsForLightningVictory(int currentTurn) => LightningVictory.TurnsRemaining(CurrentMatchIndex, currentTurn);

    // The player's units

    public override bool SupportsMachinesOfWar => true;
    public override bool HasUnlockedMachinesOfWar => _machine != null;
    public override string? GetBattleMachineOfWarLineup() => _machine?.Id;
    public override int MinUnitsNeededToStartBattle => MachinesOfWarEventBattleData.LeastUnits;
    public override int MaxUnitsPossibleToStartBattle => MachinesOfWarEventBattleData.MostUnits;
    public override int AmountOfUnlockedUnits => _data.AvailableUnits.Count;
    /// <summary>
    /// The machine's id comes after the heroes, so with a machine this list is one longer than
    /// AmountOfUnlockedUnits, which counts heroes only.
    /// </summary>
    public override List<string> GetUnlockedUnits() => [.. _data.AvailableUnits.Select(unit => unit.UnitModel.Id), .. _machine == null ? (string[])[] : [_machine.Id]];

    /// <summary>
    /// Proposes the units of the last battle that can still fight. No others are added, because the player may want to spare them. If none is left, the strongest units are proposed.
    /// </summary>
    public override string[] GetBattleLineup(int lineupIndex)
    {
        // The order by power matters only for the fallback below, where Take must find the
        // strongest heroes at the front.
        var ready = _data.AvailableUnits.Where(unit => !unit.IsDead()).OrderByDescending(unit => unit.Power).Select(unit => unit.UnitModel.Id).ToList();
        // FindAll keeps the saved order. If the last line-up was A, B, C and B is dead, the result
        // is A, C, even if a stronger D is ready. Only when A, B and C are all dead do the
        // strongest ready heroes take their place.
        return Progression.GetLineup().FindAll(ready.Contains) is { Count: > 0 } last ? [.. last] : [.. ready.Take(MachinesOfWarEventBattleData.MostUnits)];
    }

    bool IGameModeSource.FillUpBattleLineUp => false;
    /// <summary>
    /// An id that isn't among the available heroes gives null instead of a health value.
    /// </summary>
    int? IGameModeSource.GetOverrideRemainingHealth(string unitId) => _data.AvailableUnits.Find(unit => unit.UnitModel.Id == unitId)?.RemainingHealth;

    /// <summary>Does nothing, because the event gives the ammunition.</summary>
    public override void UseMunitions(int amount) { }

    public override IUnitModel? GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false)
    {
        // The event's own models come before the player's collection, because the event can cap
        // heroes and so give them other values. A null id without a chosen machine matches the
        // first comparison and returns null.
        if (!isPvpEnemyUnit) return unitId == _machine?.Id ? _machine : _data.AvailableUnits.Find(unit => unit.UnitModel.Id == unitId)?.UnitModel ?? Units.GetUnitOfAnyKind(unitId!, true);
        // LoadBattleInternal appends the postfix to enemy ids, while _data holds them without it.
        // An id such as "x:pvp" must become "x" before the search, or no enemy would match.
        var id = unitId!.Replace(PvpUnitPostFix, "", StringComparison.Ordinal);
        // Append puts the enemy machine after the ordinary enemies, so one search covers both. It
        // may be null, which is why the comparison uses a null-conditional access.
        return _data.Enemies.Append(_data.MachineOfWarEnemy).FirstOrDefault(enemy => enemy?.UnitModel.Id == id)?.UnitModel ?? Units.GetUnitOfAnyKind(id, true);
    }

    protected override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptionsInternal()
    {
        // Also supplies ids for the enhancements below. Union lists a hero found in both
        // collections once; with duplicates, ToDictionary would throw.
        Dictionary<string, IUnitModel> uncapped = _data.UncappedAvailableUnits.ToDictionary(unit => unit.Id);
        return new()
        {
            enemyPower = EnemyPower,
            machinesOfWarEvent = new()
            {
                UnitsHealth = _data.AvailableUnits.ToDictionary(unit => unit.UnitModel.Id), UncappedUnits = uncapped, MaxRarity = _data.RarityCap,
                UnitEnhancements = _data.AvailableUnits.Select(unit => unit.UnitModel.Id).Union(uncapped.Keys).ToDictionary(id => id, Progression.GetEnhancementsForUnit),
                RegeneratedUnitsRemainingHealthAfterBattleStart = _data.RegeneratedUnitsRemainingHealthAfterBattleStart,
            },
        };
    }

    // The course of the battle

    protected override BattleConfiguration LoadBattleInternal(bool isRestart = false) => CreateBuilder().GetMachinesOfWarEventConfig(
        $"{Name} nodeOrBattleIndex: {_data.NodeOrBattleIndex}", _data.BoardId, _data.SpawnPointsSet,
        [.. _data.Enemies.Where(enemy => !enemy.IsDead()).Select(enemy => new PredefinedUnit(enemy.UnitModel.Id + PvpUnitPostFix, enemy.RemainingHealth, enemy.MaxHealth))],
        (id, isExtraEnemyUnit) => GetUnitModel(id, isPvpEnemyUnit: !isExtraEnemyUnit)!, _data.AvailableUnits, LentAmmunition,
        GetEnvironmentAbilities(), null, overrideMainPlayerMachine: _machine,
        overrideOpponentPlayerMachine: _data.MachineOfWarEnemy is { } machine ? new(machine.UnitModel.Id + PvpUnitPostFix) : null);

    protected override void SendStartBattleGameEvent(List<string> unitIds, int lineupIndex, string? machineOfWarUnitId)
    {
        Battle!.LineupIndex = lineupIndex;
        // Resolves the ids on the player's side, so the battle records the event's models of the
        // heroes.
        Battle.SetHeroes(unitIds.ConvertAll(id => GetUnitModel(id, false)!));
        Battle.SetBattleStartTime();
        // Comes last, so that the progression receives a battle whose line-up index, heroes and
        // start time are already set.
        Progression.StartBattle(_data.NodeOrBattleIndex, Battle);
    }

    public override void SetupHud(IStateMachineActions stateMachineActions) => BattleMenus.kalnGameHud.Get()!.SetupGameModeHud(this);
    public override void CloseHud() => BattleMenus.kalnGameHud.Try(hud => hud.SetupGameModeHud(null));
    public void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback) => continueCallback();

    // The end of the battle

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle)
    {
        var (hasWon, hasSurrendered) = (playerEndReason == BattleEndReason.PlayerWon, playerEndReason == BattleEndReason.Surrender);
        var results = Describe(battle, calculateXp: !hasSurrendered);
        var enemies = GuildWarsGameModeSource.GetHealthOfLineup(_data.Enemies, battle.Enemies, areFledGone: true);
        // Zip pairs by position, so the health list must follow the order of _data.Enemies. If it
        // were shorter, the enemies at the end would silently keep their old health.
        foreach (var (enemy, left) in _data.Enemies.Zip(enemies)) enemy.RemainingHealth = left.remainingHP;
        // After a surrender all heroes on the board are lost.
        List<BattleEndHealthDto> heroes = hasSurrendered ? battle.Heroes.ConvertAll(hero => hero with { remainingHP = 0 }) : battle.Heroes;
        // Updates two things at once: the results for the end screen and the health in _data that
        // the next attempt starts from.
        foreach (var hero in results.Units.Heroes)
        {
            if (hasSurrendered) (hero.IsDead, hero.RemainingHP) = (true, 0);
            // Units that aren't among the available heroes keep their model in the results and
            // have no health to store.
            if (_data.AvailableUnits.Find(unit => unit.UnitModel.Id == hero.UnitId) is not { } known) continue;
            hero.UnitModel = known.UnitModel;
            // Reads from the adjusted list, not from battle.Heroes. A hero who ended with 40
            // health keeps 40 after a defeat but gets 0 after a surrender.
            known.RemainingHealth = heroes.Find(it => it.unitId == hero.UnitId).remainingHP;
        }
        if (hasSurrendered)
        {
            // The battle inside results.End holds health values of its own, so they are set to 0
            // as well; otherwise they would disagree with the heroes marked dead above.
            var none = results.Units.Heroes.ToDictionary(hero => hero.UnitId, _ => 0);
            results.End.Battle.SetHeroesRemainingHp(none, none);
        }
        var isLightningVictory = hasWon && ALightingVictory.IsInTime(GetRemainingTurnsForLightningVictory(battle.Statistics.GetTurnsStartedByPlayer()));
        var stars = hasWon ? CampaignGameModeSource.GetStarsOfBattle(battle.Statistics.GetAmountOfMainUnitsDeadOfPlayer()) : 0;
        // The progression gets the adjusted health lists in place of those in results.End. A
        // reason other than a win by either side, such as surrender, is reported as Retreat. The
        // flag after the outcome is true only for a surrender with no heroes in the list.
        var rewards = Progression.CompleteBattle(
            results.End with { Heroes = heroes, Enemies = enemies }, hasWon ? BattleOutcome.Win : playerEndReason == BattleEndReason.EnemyWon ? BattleOutcome.Fail : BattleOutcome.Retreat,
            hasSurrendered && heroes.Count == 0, _data.LiveEventId, _data.NodeOrBattleIndex, _data.TierIndex, stars, isLightningVictory);
        results.ShowXpAfter(Units);
        // Only the display is deferred; health and rewards are settled by now. Whether a retry is
        // offered is decided when the action runs, and so with the new health.
        return () => BattleMenus.ShowMachinesOfWarBattleEnd(
            _data.NodeOrBattleIndex, _data.TierIndex, stars, isLightningVictory, playerEndReason, results.Units, _data.Enemies, _data.MachineOfWarEnemy, rewards,
            !hasWon && CanRetryConsideringCostsAndOtherRequirements(), battle.View.EndBattleAndGoToMeta, battle.View.OnBattleRetryAfterDefeat, results.Modifiers);
    }
}
