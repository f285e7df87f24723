using KalnCore;

namespace KalnMeta;

/// <summary>What nearly every progression needs to do its work.</summary>
/// <param name="Save">Asked whenever something of the player's has changed.</param>
/// <param name="Server">Told of everything that the player does.</param>
/// <param name="PlayerServer">What concerns other players too.</param>
/// <param name="Quests">Told of whatever counts for quests.</param>
/// <param name="QuestChanges">What the server has not been told of them yet.</param>
/// <param name="State">Tells when a server has replaced a part of the player's state.</param>
/// <param name="Account">Asked for the whole state when an answer leaves in doubt what the player has.</param>
public sealed record MetaServices(
    IKalnLogger Logger, IUserProgressionSave Save, IGameEventService Server, IPlayerEventService PlayerServer, ITimeSource Time, ITimeScheduler Scheduler,
    IRandomGenerator Random, IQuestEventHandler Quests, IQuestEvents QuestChanges, ITracking Tracking, IGameConfigUpdatedEvents ConfigUpdates,
    IUserProgressionData State, IGameServices Account)
{
    /// <summary>Does nothing and tells nobody: for rules that are asked without a player.</summary>
    public static MetaServices Quiet => new(
        new NullLogger(), Placeholder.Of<IUserProgressionSave>(), Placeholder.Of<IGameEventService>(), Placeholder.Of<IPlayerEventService>(),
        Placeholder.Of<ITimeSource>(), Placeholder.Of<ITimeScheduler>(), Placeholder.Of<IRandomGenerator>(), Placeholder.Of<IQuestEventHandler>(),
        Placeholder.Of<IQuestEvents>(), Placeholder.Of<ITracking>(), Placeholder.Of<IGameConfigUpdatedEvents>(), Placeholder.Of<IUserProgressionData>(),
        Placeholder.Of<IGameServices>());

    /// <summary>Tells whoever has begun a battle whether the server lets it. Only the server knows whether one that it refuses has cost anything.</summary>
    public void AnswerStart(Error? error, Action<bool>? callback)
    {
        if (error != null) Account.SyncGameState();
        callback?.Invoke(error == null);
    }
}

/// <summary>What a mode of battles needs besides: who fights, what a battle costs and where its rewards go.</summary>
public sealed record BattleServices(
    IUnitProgression Units, ILootProgression Loot, IProductProgression Products, IResourceProgression Resources, IBattlePassProgression BattlePass,
    ITrackerProgression Trackers, IBattleReconciliationProgression Reconciliation, IOnlineFeatureDecider OnlineFeatures)
{
    /// <inheritdoc cref="MetaServices.Quiet"/>
    public static BattleServices Quiet => new(
        Placeholder.Of<IUnitProgression>(), Placeholder.Of<ILootProgression>(), Placeholder.Of<IProductProgression>(), Placeholder.Of<IResourceProgression>(),
        Placeholder.Of<IBattlePassProgression>(), Placeholder.Of<ITrackerProgression>(), Placeholder.Of<IBattleReconciliationProgression>(),
        Placeholder.Of<IOnlineFeatureDecider>());
}
