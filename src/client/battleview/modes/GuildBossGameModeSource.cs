using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>An attack on the guild's boss or on its guards. It takes as much health as possible from the boss within a few rounds, and the damage stays for later attacks.</summary>
/// <param name="config">The configuration of this boss or guard.</param>
public sealed class GuildBossGameModeSource(GameModeServices services, EncounterIndex encounterIndex, GuildBossConfiguration config) : AGameModeSource(services), IGameModeHud
{
    private readonly string? _guildEmblemId = services.Player.guildProgression.GetCurrentGuildState()?.EmblemId;
    private readonly GuildBossSetId? _setId = services.Player.guildBossProgression.GetCurrentGuildBossSet()?.setId;
    private readonly int? _season = services.Player.guildBossProgression.GetSeasonId();

    /// <summary>The end of the season. Damage that comes later doesn't count.</summary>
    private readonly Timestamp<Milliseconds, Server>? _countedUntil = services.Player.guildBossProgression.GetSeasonToggleTimestamp();
    private BattleConfiguration _currentBattle = null!;
    private IMatchState _state = null!;

    private IGuildBossProgression Boss => Player.guildBossProgression;
    private IMenu<GuildBossHud> HudMenu => BattleMenus.guildBossHud;
    private string BossUnitId => UnitNamingConventions.GetUnitIdWithoutLevel(config.BossUnitId);

    public override string Name => "GuildBoss";
    public override GameMode BattleGameMode => GameMode.GuildBoss;
    public override GameModeOptions Options
    {
        get
        {
            var options = OptionsOfTurns;
            (options.HideBossHealthInUnitBar, options.FindReplayBugs) = (true, false);
            (options.IsPaidWhenLoaded, options.SurrenderWarning) = (true, "UI/PauseMenu_DamageStays");
            return options;
        }
    }

    public override StoppableSound? GetGameModeSpecificMusic() => SoundPlayer.Instance?.soundSetup.guildboss1Music2;
    public override string GetBoardId() => config.BoardId;
    public override bool IsDangerZoneAllowed => false;
    public override bool IsRetryFromPauseMenuEnabled => false;

    /// <summary>Whether another attack on the same boss is possible, which has to be alive.</summary>
    public override bool CanRetryConsideringCostsAndOtherRequirements() => WhyNoRetry == null;

    public override string? WhyNoRetry => !Boss.IsCurrentSeasonRunning() || Boss.GetSeasonId() != _season ? "UI/GuildBoss_SeasonIsOver" : GuildBossAttackButtons.WhyNot(
        Boss.GetCurrentGuildBossSet() is not { } current || current.setId != _setId || current.encounters?.ElementAtOrDefault(encounterIndex.GetIntValue()) is not { enemyHpLeft: > 0 }
            ? GuildBossAttackResult.BossIsDefeated
        : Boss.CanStartBattle() switch
        {
            CanStartBattle.NoTokens => GuildBossAttackResult.OutOfBattleTokens, CanStartBattle.Offline => GuildBossAttackResult.Offline, _ => GuildBossAttackResult.StartBattle,
        });

    public override bool IsSurrenderTreatedAsDefeat => true;
    public override ReplayMetaData GetReplayMetaData() => new() { Mode = BattleGameMode, Data = "", GuildBossUnitSet = config.UnitSet };

    // The player's units

    public override List<string> GetUnlockedUnits() => StrongestFirst(Boss.GetDeployableUnits(encounterIndex));

    /// <summary>Returns the line-up, which is stored for each faction of bosses. Units that aren't allowed against the present boss are replaced.</summary>
    public override string[] GetBattleLineup(int lineupIndex)
    {
        if (Units.GetBattleLineup(FactionLineupKey) is { Length: > 0 } last) return [.. last.Where(IsUnitDeployable)];
        var usual = Units.GetBattleLineup(UnitsDto.GUILD_BOSS_LINEUP_KEY) is { Length: > 0 } other ? other : Units.GetBattleLineup(UsualLineup) ?? [];
        return [.. usual.Concat(StrongestFirst(Units.GetUnlockedUnits().Select(unit => unit.Id))).Where(IsUnitDeployable).Distinct().Take(lineupIndex)];
    }

    private bool IsUnitDeployable(string unitId) => Boss.IsDeployableUnit(encounterIndex, unitId);

    public override string? GetBattleMachineOfWarLineup() =>
        Units.GetBattleMachineOfWarLineup(FactionLineupKey) is { Length: > 0 } machine ? machine : Units.GetBattleMachineOfWarLineup(UnitsDto.GUILD_BOSS_LINEUP_KEY);

    /// <summary>The boss has the reduced values that it has after the defeat of its guards.</summary>
    public override IUnitModel GetUnitModel(string? unitId, bool isPvpEnemyUnit, bool isForUnitView = false)
    {
        var unit = Units.GetUnitOfAnyKind(unitId!, true);
        return config.BossModifiers == null || UnitNamingConventions.GetUnitIdWithoutLevel(unitId) != BossUnitId ? unit : new UnitModelWithOverride(Services.Logger!, unit, config.BossModifiers, Units);
    }

    public override bool HasGameModeReasonNotToStartMatch(List<string> units, out GameModeReasonNotToStartMatch? reasonNotToStartMatch)
    {
        reasonNotToStartMatch = Boss.WasLastLoadedBattleAcknowledgedByServer() ? null : new() { guildBoss = new() { WasLastLoadedBattleAcknowledgedByServer = false } };
        return reasonNotToStartMatch != null;
    }

    protected override GameModeSpecificUnitDeploymentHudOptions GetGameModeSpecificDeploymentHudOptionsInternal() => new() { guildBoss = new(), heroReleaseEvent = GetHeroReleaseEventData(Boss.GetPossibleRewards) };

    private const string UsualLineup = "5";
    private string FactionLineupKey => UnitsDto.CreateGuildBossLineupKeyByFaction(Units.GetUnitOfAnyKind(config.BossUnitId, true).GetProperties().FactionId ?? "");

    // The course of the battle

    protected override BattleConfiguration LoadBattleInternal(bool isRestart = false)
    {
        // The boss has lost health since the last attempt.
        if (isRestart) config = Boss.GetGuildBossBattleConfiguration(encounterIndex) ?? config;
        return _currentBattle = CreateBuilder().GetGuildBossBattleConfig(
            config, Player.resourceProgression.GetResourceAmount(ResourceType.machinesOfWarAmmo), GetEnvironmentAbilities(), null, null);
    }

    protected override void SendLoadBattleGameEventInternal(Action<IStartBattleResult> onFinish) => Boss.LoadBattle(encounterIndex, onFinish);
    protected override void SendStartBattleGameEvent(List<string> unitIds, int lineupIndex, string? machineOfWarUnitId) =>
        Boss.StartBattle(unitIds, lineupIndex, Battle!, encounterIndex, machineOfWarUnitId);

    protected override void InitInternal(
        KalnRunner runner, IMatchState state, MatchView matchView, IBattleStatisticQuery battleStatisticQuery, IVisualBattleQuery visualBattleQuery, KalnMainView mainView) => _state = state;

    public override string TryTriggerStartTutorial() =>
        Services.GameConfig.globalValues.guildBossFirstBattleTutorialId is { Length: > 0 } tutorial && Services.Tutorials?.CheckAndSetIfTutorialWasShown(tutorial) == false ? tutorial : "";

    // The display

    public override void SetupHud(IStateMachineActions stateMachineActions)
    {
        if (_state.GetPool(EntityPool.AliveUnits).LastOrDefault(unit => unit.IsBoss()) is { } boss)
        {
            var health = boss.GetComponent<HealthComponent>();
            HudMenu.Get()!.Show(BossUnitId, config.MaxRoundAmount, health.CurrentMaximumValue, health.CappedRemainingValue);
        }
        else
        {
            Services.Logger.Log("GuildBossGameModeSource: cannot find boss unit", LogTopic.BattleLogic, LogLevel.Error);
            HudMenu.Get()!.Show(BossUnitId, config.MaxRoundAmount, config.BossHealth, config.RemainingBossHealth);
        }
        BattleMenus.kalnGameHud.Get()!.SetupGameModeHud(this);
    }

    /// <summary>The goal of the attack. While the boss's health bar is hidden, its health is shown here.</summary>
    public string Objective => (HudMenu.Get() is { SceneObject.ActiveSelf: false } hud ? hud.HealthInWords : null) ?? HudTexts.Get("UI/GuildBoss_Objective");

    /// <summary>While the boss's health bar is hidden, the battle's own panel shows the number of rounds.</summary>
    public bool ShowsRoundsLeft => HudMenu.Get() is { SceneObject.ActiveSelf: true };

    public float CoveredShare => GuildBossHud.CoveredShare;
    public float HeightInWide => GuildBossHud.Height;

    public override void CloseHud()
    {
        MakeRoom(true);
        BattleMenus.kalnGameHud.Try(hud => hud.SetupGameModeHud(null));
    }

    public void HandleStartTurn(bool isHuman, int turns)
    {
        var ended = _state.GetMatchTurn().GetAmountOfTurnsEndedByPlayer(_state.GetPlayer(TeamId.Team1_Default)!.Id);
        HudMenu.Get()!.UpdateRemainingRounds(_currentBattle.Victory.VictoryConditions.TryGetValue(VictoryConditionType.MainPlayerRoundLimitation, out var rounds) ? (int)rounds - ended : -1);
    }

    public void HandleUnitHealthChanged(EntityId unitId, int remainingHp)
    {
        if (_state.Get(unitId)?.IsBoss() == true) HudMenu.Try(hud => hud.UpdateRemainingHealth(remainingHp));
    }

    public void HandleStartSpawningUnitsOfTurn(EntityId playerId, GroupMessage group, Action continueCallback) => continueCallback();

    public void MakeRoom(bool isNeeded)
    {
        if (isNeeded) HideBossHud();
        else ShowBossHud();
    }

    public void HideBossHud() => HudMenu.Try(hud => hud.SetHidden(true));
    public void ShowBossHud() => HudMenu.Try(hud => hud.SetHidden(false));

    // The end of the battle

    /// <summary>Reports the damage, whether the battle ended by victory, defeat, surrender or the last round.</summary>
    public override Action HandleFinishBattle(BattleEndReason playerEndReason, FinishedBattle battle)
    {
        var (damageDealt, remainingBossHp) = GetDamage(config.RemainingBossHealth, battle.Enemies);
        var results = Describe(battle, calculateXp: true, bossDamageDealt: damageDealt);
        var rounds = battle.Statistics.GetTurnsStartedByPlayer();
        var outcome = playerEndReason switch { BattleEndReason.PlayerWon => BattleOutcome.Win, BattleEndReason.Surrender => BattleOutcome.Retreat, _ => BattleOutcome.Fail };
        var loot = Boss.CompleteLocation(
            results.End, damageDealt, remainingBossHp, outcome, rounds, config.MaxRoundAmount - rounds, wereMaxRoundsReached: playerEndReason == BattleEndReason.OutOfRounds);
        var (battleId, isTooLate) = (Battle?.BattleId ?? 0, Player.TimeSource.GetServerTimeUtcAsDateTime() >= _countedUntil?.ToDateTime());
        Battle = null;
        results.ShowXpAfter(Units);
        return () => BattleMenus.ShowGuildBossBattleEndScreen(
            BossUnitId, config.BossRarity, config.BossHealth, config.RemainingBossHealth, damageDealt, remainingBossHp, _guildEmblemId, results.Units, loot,
            playerEndReason is BattleEndReason.PlayerWon or BattleEndReason.OutOfRounds, isTooLate, battle.Replay, battleId,
            // Another attack is possible only if the boss is alive. A missing token may still arrive while the screen is open.
            battle.View.EndBattleAndGoToMeta, remainingBossHp > 0 && !isTooLate ? battle.View.OnBattleRetryAfterDefeat : null, results.Modifiers);
    }

    /// <summary>The damage to the boss and its remaining health. The damage is 0 if the boss has healed, and without a value for it the health stays as it was.</summary>
    internal static (int Dealt, int Remaining) GetDamage(int healthBefore, List<BattleEndHealthDto> enemies)
    {
        if (enemies.FindIndex(enemy => enemy.isBoss) is >= 0 and var boss) return (Math.Max(healthBefore - enemies[boss].remainingHP, 0), enemies[boss].remainingHP);
        KalnViewLogger.Log("Unable to find boss unit id in enemy health list", LogTopic.GuildBoss, LogLevel.Info);
        return (0, healthBefore);
    }
}
