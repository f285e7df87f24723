using KalnCore;

namespace KalnMeta;

/// <summary>The services that nearly every progression needs.</summary>
/// <param name="Save">Has to be called after each change of the player's state.</param>
/// <param name="Server">Gets all actions of the player.</param>
/// <param name="PlayerServer">Sends requests that involve other players.</param>
/// <param name="Quests">Gets all events that can count for quests.</param>
/// <param name="QuestChanges">Provides the progress of quests that was not sent to the server yet.</param>
/// <param name="State">Tells when a server has replaced a part of the player's state.</param>
/// <param name="Account">Fetches the whole state if an answer leaves it unclear what the player has.</param>
public sealed record MetaServices(
    IKalnLogger Logger, IUserProgressionSave Save, IGameEventService Server, IPlayerEventService PlayerServer, ITimeSource Time, ITimeScheduler Scheduler,
    IRandomGenerator Random, IQuestEventHandler Quests, IQuestEvents QuestChanges, ITracking Tracking, IGameConfigUpdatedEvents ConfigUpdates,
    IUserProgressionData State, IGameServices Account)
{
    /// <summary>Services without any effect, for rules that are used without a player.</summary>
    public static MetaServices Quiet => new(
        new NullLogger(), Placeholder.Of<IUserProgressionSave>(), Placeholder.Of<IGameEventService>(), Placeholder.Of<IPlayerEventService>(),
        Placeholder.Of<ITimeSource>(), Placeholder.Of<ITimeScheduler>(), Placeholder.Of<IRandomGenerator>(), Placeholder.Of<IQuestEventHandler>(),
        Placeholder.Of<IQuestEvents>(), Placeholder.Of<ITracking>(), Placeholder.Of<IGameConfigUpdatedEvents>(), Placeholder.Of<IUserProgressionData>(),
        Placeholder.Of<IGameServices>());

    /// <summary>Tells the caller whether the server has accepted the start of a battle. After a refusal the state is fetched, as only the server knows whether the battle was paid for.</summary>
    public void AnswerStart(Error? error, Action<bool>? callback)
    {
        if (error != null) Account.SyncGameState();
        callback?.Invoke(error == null);
    }
}

/// <summary>The further services that a mode with battles needs: for teams, costs and rewards.</summary>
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
