/*
 * Gives access to the PvP, friendly match, leaderboard and replay progressions of a player. Each
 * property builds its object through Make on first use and keeps it in its backing field, so later
 * reads return the same instance with its state.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IPvpProgression pvpProgression { get; }
    IFriendlyMatchProgression FriendlyMatchProgression { get; }
    ILeaderboardProgression leaderboardProgression { get; }
    IReplayProgression ReplayProgression { get; }
}

public partial class UserProgression
{
    public IPvpProgression pvpProgression => field ??= Make(
        () => new PvpProgression(Data.pvp, _services, BattleServices, HeroReleaseEventProgression, Config.globalValues, FeatureUnlocker),
        it => new() { Config = config => it.UpdateConfig(config.globalValues) });

    public IFriendlyMatchProgression FriendlyMatchProgression => field ??= Make(() => new FriendlyMatchProgression(
        UnitProgression, _services.Server, _services.PlayerServer, _services.QuestChanges, Trackers, _services.Random));

    public ILeaderboardProgression leaderboardProgression => field ??= Make(
        () => new LeaderboardProgression(Data.leaderboards, productsProgression, _services, LiveEventsProgression, LootProgression, Config.globalValues),
        it => new() { Config = config => it.UpdateConfig(config.globalValues) });

    /// <summary>
    /// No version table is passed, so until GetBattleVersions has been answered, every replay of
    /// another battle version is reported as older.
    /// </summary>
    public IReplayProgression ReplayProgression => field ??= Make(() => new ReplayProgression(_services.PlayerServer, _rules.BattleVersion, _services.Logger));
}
