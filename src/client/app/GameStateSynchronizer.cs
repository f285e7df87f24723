using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Applies the player's states that the server sends.</summary>
/// <param name="discrepancyValidation">Whether differences from the client's own results are logged.</param>
public sealed class GameStateSynchronizer(
    UserProgressionData userProgressionData, IUserProgressionSave userProgressionSave, IGameConfigData gameConfig, IKalnLogger logger, bool discrepancyValidation)
{
    private readonly GameStateSynchronizerLogic _logic = new(logger, userProgressionData, gameConfig);
    private bool _skipNextDiscrepancyCheck;

    /// <summary>Raised with a text for developers.</summary>
    public event Action<string>? onSyncWarning;

    /// <summary>Is told when the server has answered last.</summary>
    public IAbstractStaminaProgression? serverActivityInterestee { get; set; }

    /// <summary>Null if all content came with the game.</summary>
    public IContentUpdates? ContentUpdates { get; set; }

    /// <summary>Leaves out the next comparison, because the states of different accounts have nothing in common.</summary>
    public void SetSkipNextDiscrepancyCheck() => _skipNextDiscrepancyCheck = true;

    /// <summary>Applies the state. One that can't be read changes nothing.</summary>
    public void SetProgression(string json)
    {
        try
        {
            if (ServerJson.Read<PlayerStateDto>(json) is { } state) SetProgression(state);
            else Refuse("it is empty");
        }
        catch (Exception exception) when (ServerJson.IsUnreadable(exception))
        {
            Refuse(exception.Message);
        }
    }

    /// <inheritdoc cref="SetProgression(string)"/>
    public void SetProgression(PlayerStateDto state)
    {
        if (FindFault(state, out var serverTime) is { } fault)
        {
            Refuse(fault);
            return;
        }
        ServerClock.Set(serverTime);
        if (state.hero is { } hero) Apply(hero);
        userProgressionSave.Save(UserProgressionSaveType.All);
        GlobalEvents.GameStateSynced();
        userProgressionData.PostSyncFromPlayerState();
    }

    /// <summary>Returns an error in the state, or null. The state is first applied to an empty player, because an error in the middle would leave the real one with half of it.</summary>
    private string? FindFault(PlayerStateDto state, out DateTime serverTime)
    {
        serverTime = default;
        try
        {
            if (state.timestamp.ToDateTimeUtcFromUnixMs() is not { } time) return "it has no time";
            serverTime = time;
            if (state.hero is not { } hero) return null;
            UserProgressionData nobody = new();
            nobody.Reset();
            new GameStateSynchronizerLogic(new NullLogger(), nobody, gameConfig).ApplyHeroDataFromServer(hero, null, false, true);
            return null;
        }
        catch (Exception exception)
        {
            return $"{exception.GetType().Name}: {exception.Message}";
        }
        finally
        {
            // The developers' time setting belongs to the running program, so it is kept.
            userProgressionData.debug.OnLoad();
        }
    }

    private void Apply(HeroPlayerStateDto hero)
    {
        _logic.ApplyHeroDataFromServer(hero, warning => onSyncWarning?.Invoke(warning), discrepancyValidation, _skipNextDiscrepancyCheck);
        _skipNextDiscrepancyCheck = false;
        if (hero.gameConfigState is { } config) ApplyGameConfigState(config);
        if (hero.globalGameConfigState is { } global) ApplyGlobalGameConfigState(global);
    }

    /// <summary>Applies newer rules. The game uses them as soon as they were downloaded and no battle is running.</summary>
    public void ApplyGameConfigState(GameConfigStateDto state)
    {
        if (state.gameConfigVersion is null) return;
        var data = userProgressionData.gameConfigData;
        (data.multiHashVersion, data.gameConfigVersion, data.variations) = (state.multiHashVersion, state.gameConfigVersion, state.variations);
        ContentUpdates?.ApplyGameConfigState(state);
    }

    public void ApplyGlobalGameConfigState(GlobalGameConfigStateDto state)
    {
        if (!string.IsNullOrEmpty(state.globalGameConfig)) ContentUpdates?.ApplyGlobalGameConfigState(state);
    }

    public void ApplyAssetManifestUpgrade(string json)
    {
        try
        {
            ContentUpdates?.ApplyAssetBundleManifestUpgradeState(ServerJson.Read<AssetBundleManifestUpgradeDto>(json), null);
        }
        catch (Exception exception) when (ServerJson.IsUnreadable(exception))
        {
            Refuse(exception.Message);
        }
    }

    public void OnAnyServerGameResponse() => serverActivityInterestee?.OnServerActivity(TimeManager.CurrentClientTimeUtc());

    private void Refuse(string reason) => logger.Log($"The server's state was not taken: {reason}", LogTopic.General, LogLevel.Error);
}
