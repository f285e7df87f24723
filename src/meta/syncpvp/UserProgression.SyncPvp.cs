/*
 * Gives the player one SyncPvpProgression, built by Make at the first read of the property and
 * then kept in its backing field. The callbacks passed along with it tie it to configuration
 * changes, syncs, resets and frames.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    ISyncPvpProgression SyncPvpProgression { get; }
}

public partial class UserProgression
{
    public ISyncPvpProgression SyncPvpProgression => field ??= Make(
        () => new SyncPvpProgression(
            BattleServices, _services, LiveEventsProgression, Data.unlocks, leaderboardProgression, LiveEventsStaminaProgression,
            TieredProgressRewardsProgression, adsProgression, Config.globalValues, Config.battles.syncPvpRulesetConfigs, Config.battles.battleSets,
            Data.syncPvp) { LiveEvents = Config.liveEvents },
        it => new()
        {
            Start = it.Init,
            Config = config =>
            {
                it.UpdateConfig(config.globalValues, config.battles.syncPvpRulesetConfigs, config.battles.battleSets);
                // LiveEvents is set by the object initializer and not by the constructor, so
                // UpdateConfig does not receive it and it has to be replaced separately.
                it.LiveEvents = config.liveEvents;
            },
            AfterConfig = it.PostUpdateConfig,
            Synced = it.PostSyncFromPlayerState,
            Reset = it.Clear,
            Frame = it.Update,
        });
}
