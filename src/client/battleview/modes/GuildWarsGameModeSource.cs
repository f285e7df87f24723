using System.Collections;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

public sealed partial class BattleMenus
{
    public IMenu<GuildWarInBattleHud> guildWarInBattleHud => field ??= new Menu<GuildWarInBattleHud>(hud => hud.Init(menus));
}

/// <summary>An attack in a guild war on a line-up of a zone. The defenders have the wounds of earlier attacks, and the support of their guild. The time is limited.</summary>
public sealed class GuildWarsGameModeSource(GameModeServices services, GuildWarBattleData attack) : AGameModeSource(services), IGameModeSource, IGameModeHud
{
    /// <summary>Marks defenders, because the player's own heroes may have the same IDs.</summary>
    private const string PvpUnitPostFix = PvpGameModeSource.PVP_UNIT_POST_FIX;

    private const int LeastUnits = 1, MostUnits = 5;
    private const float LongestAnswer = 15;

    /// <summary>The time that is reserved for reporting the battle.</summary>
    private static readonly TimeSpan _reserve = TimeSpan.FromSeconds(30);

    private readonly (List<IUnitModel> Usable, List<IUnitModel> Exhausted, Dictionary<string, IUnitModel> All) _units =
        services.Player.GuildWarPhaseProgression.GetUsableAndExhaustedUnits(includeMachinesOfWar: true, (attack.WarZoneId, attack.SlotIndex));
    private DateTime? _battleEndTime;

    private IGuildWarPhaseProgression War => Player.GuildWarPhaseProgression;
    private IMenu<GuildWarInBattleHud> HudMenu => BattleMenus.guildWarInBattleHud;
    private int EnemyPower => attack.Enemies.GetTotalPower() + (attack.MachineOfWarEnemy?.Power ?? 0);
    private DateTime Now => Player.TimeSource.GetServerTimeUtcAsDateTime();

    public override string Name => "GuildWars";
    protected override LiveEventId? VisibleEvent => War.GetGuildWarId() is { } id ? new(id) : null;
    public override GameMode BattleGameMode => GameMode.GuildWars;
    public override GameModeOptions Options
    {
        get
        {
            var options = OptionsOfTurns;
            (options.IsPaidWhenLoaded, options.SurrenderWarning) = (true, "UI/PauseMenu_AttackIsSpent");
            return options;
        }
    }

    public override string GetBoardId() => attack.BoardId;
    public override int GetSpawnPointSetIndex() => attack.SpawnPointsSet;
    public override bool IsRetryFromPauseMenuEnabled => false;
    public override bool CanRetryConsideringCostsAndOtherRequirements() => false;
    public override bool IsSurrenderTreatedAsDefeat => true;
    public override ReplayMetaData GetReplayMetaData() => new() { Mode = BattleGameMode, Data = "" };

    // The player's units
    public override int MinUnitsNeededToStartBattle => LeastUnits;
    public override int MaxUnitsPossibleToStartBattle => MostUnits;
    public override int AmountOfUnlockedUnits => _units.Usable.Count;
    public override List<string> GetUnlockedUnits() => [.. _units.Usable.OrderByDescending(unit => unit.GetPower()).Concat(_units.Exhausted).Select(unit => unit.Id)];
    public override string[] GetBattleLineup(int lineupIndex) => [];
    public override string? GetBattleMachineOfWarLineup() => null;

    /// <summary>Units can fight only once in a war, so the player has to choose them himself.</summary>
    bool IGameModeSource.FillUpBattleLineUp => false;

    public override IUnitModel GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false)
    {
        var id = UnitNamingConventions.GetUnitIdWithoutLevel(unitId!.Replace(PvpUnitPostFix, "", StringComparison.Ordinal));
        var known = isPvpEnemyUnit
            ? attack.Enemies.Append(attack.MachineOfWarEnemy).FirstOrDefault(enemy => enemy?.UnitModel.Id == id)?.UnitModel : _units.Usable.Concat(_units.Exhausted).FirstOrDefault(unit => unit.Id == id);
        return known ?? Units.GetUnitOfAnyKind(unitId.Replace(PvpUnitPostFix, "", StringComparison.Ordinal), true);
    }

    protected override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptionsInternal() => new()
    {
        enemyPower = EnemyPower, AreEnemiesHeroes = true, guildWars = new() { ExhaustedUnits = _units.Exhausted.ConvertAll(unit => unit.Id), MaxRarity = attack.RarityCap, UncappedUnits = _units.All },
    };

    // The course of the battle

    protected override BattleConfiguration LoadBattleInternal(bool isRestart = false)
    {
        Player.ModifierProgression.GetActiveModifiers<Modifier_BattleEnvironmentAbility>(new Filter_GameMode(BattleGameMode)).Apply(attack.EnvironmentAbilities);
        return CreateBuilder().GetGuildWarsConfig(
            "PvpBattle", attack.BoardId, attack.SpawnPointsSet,
            [.. attack.Enemies.Where(enemy => !enemy.IsDead()).Select(enemy => new PredefinedUnit(enemy.UnitModel.Id + PvpUnitPostFix, enemy.RemainingHealth, enemy.MaxHealth))],
            unitId => GetUnitModel(unitId, isPvpEnemyUnit: true), attack.EnvironmentAbilities, _units.Usable, Player.resourceProgression.GetResourceAmount(ResourceType.machinesOfWarAmmo), null,
            overrideOpponentPlayerMachine: attack.MachineOfWarEnemy is { } machine ? new(machine.UnitModel.Id + PvpUnitPostFix) : null);
    }

    protected override void SendLoadBattleGameEventInternal(Action<IStartBattleResult> onFinish) => War.LoadBattle(
        attack.WarZoneId, attack.ZonePartIndex, attack.SlotIndex, attack.GuildWarId, [.. attack.Buffs.SelectMany(buff => Enumerable.Repeat($"{buff.Ability}", buff.StackAmount))], (result, end) =>
        {
            // If the server refuses the battle, its message leads out of it, so no time is needed.
            if (result is StartBattleSuccessResult) _battleEndTime = end - _reserve;
            onFinish(result);
        });

    protected override void SendStartBattleGameEvent(List<string> unitIds, int lineupIndex, string? machineOfWarUnitId) =>
        War.StartBattle(attack.WarZoneId, attack.ZonePartIndex, attack.SlotIndex, attack.GuildWarId, unitIds, Battle!, machineOfWarUnitId);

    /// <summary>The time for the attack is unknown until the server answers. If that takes long, the player can wait or leave.</summary>
    protected internal override void HandleBattleLoadedWhileLoadBattleGameEventUnfinished() =>
        ViewCommandExecutor.ShowLoadingPopupWithTimeout(KalnLocalization.GuildWars.LoadingBattle, LongestAnswer, ViewCommandExecutor.HideLoadingPopup);
    protected internal override void HandleBattleLoadedAndLoadBattleGameEventFinished() => ViewCommandExecutor.HideLoadingPopup();

    protected internal override void HandleLoadBattleGameEventError(StartBattleErrorResult result)
    {
        if (!IsBattleFinished) StartBattleErrorPopup.ShowErrorPopup(ViewCommandExecutor, MainView, Pieces.TermOf(KalnLocalization.GuildWars.AttackFailed_OtherPlayer));
    }

    /// <summary>Ends the battle with the present result when its time is over, because others may attack the line-up then. A pause doesn't stop the clock.</summary>
    protected override void InitInternal(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery, KalnMainView mainView) =>
        mainView.Run(StartBattleTimer(mainView));

    private IEnumerator StartBattleTimer(KalnMainView view)
    {
        while (!(_battleEndTime <= Now)) yield return null;
        if (!IsBattleFinished && view == MainView) view.ProcessFinishBattle(BattleEndReason.PlayerWon, isCheat: false);
    }

    public override void SetupHud(IStateMachineActions stateMachineActions)
    {
        BattleMenus.kalnGameHud.Get()!.SetupGameModeHud(this);
        HudMenu.Get()!.Show(new(GetRemainingBattleTime));
    }

    /// <summary>The time that is left; null before the server's answer.</summary>
    private TimeSpan? GetRemainingBattleTime() => _battleEndTime - Now;

    /// <summary>The clock hangs between the portraits, in front of the units in the last row.</summary>
    public float CoveredShare => 0.05f;
    public float HeightInWide => GuildWarInBattleHud.Height;

    public override void CloseHud()
    {
        HudMenu.Hide();
        BattleMenus.kalnGameHud.Try(hud => hud.SetupGameModeHud(null));
    }

    public void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback) => continueCallback();

    // The end of the battle

    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle)
    {
        var results = Describe(battle, calculateXp: playerEndReason != BattleEndReason.Surrender);
        var health = GetHealthOfLineup(attack.Enemies, battle.Enemies);
        var fought = results.Units.Heroes.ConvertAll(hero => hero.UnitId);
        results.ShowAsFought(id => _units.Usable.Find(unit => unit.Id == id));
        var (debuff, percentage) = GetAttemptDebuffInfo();
        var (answer, defenders, machine) = War.CompleteBattle(
            attack.WarZoneId, attack.ZonePartIndex, attack.SlotIndex, attack.GuildWarId, results.End with { Heroes = battle.Heroes.FindAll(hero => fought.Contains(hero.unitId ?? "")), Enemies = health },
            attack.RarityCap, playerEndReason == BattleEndReason.Surrender);
        // The experience is granted with the server's answer, but the bars already show it.
        foreach (var hero in results.Units.Heroes) hero.XpAfter = hero.XpBefore.After(hero.TotalXpGained);
        return () => BattleMenus.ShowGuildWarsBattleEnd(
            playerEndReason, results.Units, health, defenders, machine, attack.EnemyPlayer, EnemyPower, attack.SlotIndex, debuff, percentage, answer,
            battle.View.EndBattleAndGoToMeta, results.Modifiers);
    }

    private (int Counter, int Percentage) GetAttemptDebuffInfo() =>
        (War.GetWarZoneSlot(attack.WarZoneId, attack.ZonePartIndex, attack.SlotIndex)?.attemptDebuff ?? 0, War.GetAttemptDebuffPercentageOfCurrentBattlefieldLevel());

    /// <summary>The remaining health of all defenders in their order. Defenders who were dead before are missing in the battle, and each of several equal units counts once.</summary>
    /// <param name="areFledGone">Whether units that have fled are missing in the next battle.</param>
    internal static List<BattleEndHealthDto> GetHealthOfLineup(List<UnitModelWithHealth> defenders, List<BattleEndHealthDto> enemies, bool areFledGone = false)
    {
        List<BattleEndHealthDto> left = [.. enemies];
        return defenders.ConvertAll(defender =>
        {
            BattleEndHealthDto health = new() { unitId = defender.UnitModel.Id + PvpUnitPostFix, startHP = defender.RemainingHealth };
            var seen = defender.IsDead() ? -1 : left.FindIndex(enemy => enemy.unitId == health.unitId);
            if (seen < 0) return health;
            health.remainingHP = areFledGone && left[seen].hasFled ? 0 : left[seen].remainingHP;
            left.RemoveAt(seen);
            return health;
        });
    }
}
