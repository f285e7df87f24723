using KalnCore;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient;

/// <summary>Takes the states of the player that the server sends.</summary>
/// <param name="discrepancyValidation">Has the log tell where the client had worked out something else.</param>
public sealed class GameStateSynchronizer(
    UserProgressionData userProgressionData, IUserProgressionSave userProgressionSave, IGameConfigData gameConfig, IKalnLogger logger, bool discrepancyValidation)
{
    private readonly GameStateSynchronizerLogic _logic = new(logger, userProgressionData, gameConfig);
    private bool _skipNextDiscrepancyCheck;

    /// <summary>Raised with a text for developers.</summary>
    public event Action<string>? onSyncWarning;

    /// <summary>After a change of the account the states have nothing in common.</summary>
    public void SetSkipNextDiscrepancyCheck() => _skipNextDiscrepancyCheck = true;

    /// <summary>A state that cannot be read changes nothing.</summary>
    public void SetProgression(string json)
    {
        try
        {
            if (JsonConvert.DeserializeObject<PlayerStateDto>(json) is { } state) SetProgression(state);
            else Refuse("it is empty");
        }
        catch (JsonException exception)
        {
            Refuse(exception.Message);
        }
    }

    /// <inheritdoc cref="SetProgression(string)"/>
    public void SetProgression(PlayerStateDto state)
    {
        try
        {
            if (state.timestamp.ToDateTimeUtcFromUnixMs() is not { } serverTime)
            {
                Refuse("it has no time");
                return;
            }
            TimeManager.SetServerTime(serverTime, TimeManager.CurrentClientTimeUtcNoTimeTravel());
            if (state.hero is { } hero) Apply(hero);
        }
        catch (Exception exception) when (exception is ArgumentException or FormatException)
        {
            Refuse(exception.Message);
            return;
        }
        userProgressionSave.Save(UserProgressionSaveType.All);
        GlobalEvents.GameStateSynced();
        userProgressionData.PostSyncFromPlayerState();
    }

    private void Apply(HeroPlayerStateDto hero)
    {
        _logic.ApplyHeroDataFromServer(hero, warning => onSyncWarning?.Invoke(warning), discrepancyValidation, _skipNextDiscrepancyCheck);
        _skipNextDiscrepancyCheck = false;
        if (hero.gameConfigState is not { gameConfigVersion: not null } config) return;
        (userProgressionData.gameConfigData.multiHashVersion, userProgressionData.gameConfigData.gameConfigVersion, userProgressionData.gameConfigData.variations) =
            (config.multiHashVersion, config.gameConfigVersion, config.variations);
    }

    private void Refuse(string reason) => logger.Log($"The server's state was not taken: {reason}", LogTopic.General, LogLevel.Error);
}
