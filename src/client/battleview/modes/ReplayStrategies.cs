/*
 * Decides what a game mode adds to its replay and keeps the guild boss display up to date.
 * AReplayGameModeStrategy.For picks the strategy by the mode in the replay's metadata and gives
 * null for other modes or missing metadata; the menus may be null except for a guild boss. Init
 * has to come before the events, because the guild boss strategy reads State and Query in them.
 * That strategy finds the boss at the start of the game and then follows turns and health; the
 * others differ only in their options.
 */
using KalnBattle;

namespace KalnClient;

/// <summary>The displays that a game mode adds to its replays.</summary>
public interface IReplayGameModeStrategy
{
    readonly record struct Options(bool AllowDangerZone);

    Options GetOptions();
    void Init(IMatchState state, IBattleQuery query) { }
    void HandleGameStart() { }
    void HandleStartTurn(bool isHuman, int turns) { }
    void HandleUnitHealthChanged(EntityId unitId, int remainingHp) { }
    void CloseHud() { }
}

public abstract class AReplayGameModeStrategy : IReplayGameModeStrategy
{
    protected IMatchState State { get; private set; } = null!;
    protected IBattleQuery Query { get; private set; } = null!;

    public virtual IReplayGameModeStrategy.Options GetOptions() => new(AllowDangerZone: true);
    public void Init(IMatchState state, IBattleQuery query) => (State, Query) = (state, query);
    public virtual void HandleGameStart() { }
    public virtual void HandleStartTurn(bool isHuman, int turns) { }
    public virtual void HandleUnitHealthChanged(EntityId unitId, int remainingHp) { }
    public virtual void CloseHud() { }

    /// <returns>Null for a mode whose battles players can't watch.</returns>
    public static IReplayGameModeStrategy? For(Replay replay, MenuSystems? menus) => replay.MetaData?.Mode switch
    {
        GameMode.Campaign or GameMode.EliteCampaign or GameMode.MirrorCampaign or GameMode.MirrorEliteCampaign => new CampaignReplayGameModeStrategy(),
        GameMode.GuildBoss => new GuildBossReplayGameModeStrategy(menus!.BattleMenus.guildBossHud),
        GameMode.Sandbox => new SandboxReplayGameModeStrategy(),
        _ => null,
    };
}

/// <summary>
/// Inherits everything, so the danger zone is allowed.
/// </summary>
public sealed class CampaignReplayGameModeStrategy : AReplayGameModeStrategy;
public sealed class SandboxReplayGameModeStrategy : AReplayGameModeStrategy;

/// <summary>For developers, who can watch battles of all modes.</summary>
public sealed class TestReplayGameModeStrategy : AReplayGameModeStrategy
{
    /// <summary>
    /// For doesn't return this strategy, so a caller has to create it itself.
    /// </summary>
    public override IReplayGameModeStrategy.Options GetOptions() => new(AllowDangerZone: false);
}

/// <summary>Shows the boss's health as in the battle itself.</summary>
public sealed class GuildBossReplayGameModeStrategy(IMenu<GuildBossHud> hud) : AReplayGameModeStrategy
{
    /// <summary>
    /// Set only when HandleGameStart finds a boss. HandleStartTurn does nothing while it equals
    /// NO_ENTITY.
    /// </summary>
    private EntityId _bossId;

    public override IReplayGameModeStrategy.Options GetOptions() => new(AllowDangerZone: false);

    public override void HandleGameStart()
    {
        // If there are several bosses, the last one in the pool is shown. Without one the hud
        // isn't opened.
        if (State.GetPool(EntityPool.AllUnits).LastOrDefault(unit => unit.IsBoss()) is not { } boss) return;
        _bossId = boss.Id;
        var health = boss.GetComponent<HealthComponent>();
        hud.Get()!.Show(boss.GetUnitIdWithoutLevel(), MaxRounds, health.CurrentMaximumValue, health.CappedRemainingValue);
    }

    public override void HandleStartTurn(bool isHuman, int turns)
    {
        if (_bossId == EntityId.NO_ENTITY || State.GetPlayer(TeamId.Team1_Default) is not { } player) return;
        // Only turns that the player of team 1 has ended count, whoever's turn begins: with 10
        // rounds and 3 ended turns, 7 remain.
        var ended = State.GetMatchTurn().GetAmountOfTurnsEndedByPlayer(player.Id);
        hud.Try(it => it.UpdateRemainingRounds(MaxRounds - ended));
    }

    public override void HandleUnitHealthChanged(EntityId unitId, int remainingHp)
    {
        if (unitId == _bossId) hud.Try(it => it.UpdateRemainingHealth(remainingHp));
    }

    public override void CloseHud() => hud.Try(it => it.SetHidden(true));

    /// <summary>
    /// A battle without a limit counts down from the largest int.
    /// </summary>
    private int MaxRounds => Query.GetMaxRounds() ?? int.MaxValue;
}
