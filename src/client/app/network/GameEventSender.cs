/*
 * Turns calls of the event services into messages for the server, through two implementations of
 * IEventSink. GameEventSender wraps an action and the rewards since the previous one in a
 * GameEvent and gives it to the client API, while PlayerEventSink adds the player's progress to
 * the data and passes it to a PlayerEventSender. In both, Send handles operations that have an
 * event type, and Answer handles by name the few that are settled on the client; an unknown name
 * throws.
 */
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Adds the player's actions to the queue, together with their rewards.</summary>
public sealed class GameEventSender(IClientAPI clientApi, IConnectionService connectionService) : IEventSink
{
    /// <summary>Returns the rewards since the last event, which the server compares.</summary>
    public IRewardsProvider? rewardsProvider { get; set; }

    public void Send(string type, JObject? data, GameEventSettings settings, Action<JToken?, Error?>? done)
    {
        Globals.ShowSaveNotification($"Send {type}");
        // Sets only type, data and rewards; the ID comes from the initializer of GameEvent.
        // GenerateMetaData flushes the rewards, so it must run just once per event, or they would
        // be missing from the event they belong to.
        clientApi.SendGameEvent(new() { type = type, data = data, metaData = GenerateMetaData() }, settings, done);
    }

    public object? Answer(string operation)
    {
        switch (operation)
        {
            case nameof(IGameEventService.IsOnline): return connectionService.IsOnline();
            case nameof(IGameEventService.IsProcessGameEvents): return clientApi.Debug_IsProcessingGameEvents();
            case nameof(IGameEventService.IsIgnoringFirstGameEventResponse): return clientApi.Debug_IsIgnoringFirstGameEventResponse();
            case nameof(IGameEventService.ToggleIgnoringFirstGameEventResponse):
                clientApi.Debug_SetIgnoringFirstGameEventResponse(!clientApi.Debug_IsIgnoringFirstGameEventResponse());
                return clientApi.Debug_IsIgnoringFirstGameEventResponse();
            case nameof(IGameEventService.ToggleProcessGameEvents):
                clientApi.Debug_SetProcessGameEvents(!clientApi.Debug_IsProcessingGameEvents());
                // Only switching the processing on resets the retry timer, so that waiting events
                // aren't held up by a pause from earlier failures.
                if (clientApi.Debug_IsProcessingGameEvents()) clientApi.ResetGameEventRetryTimer();
                return clientApi.Debug_IsProcessingGameEvents();
            default: throw new NotSupportedException($"{operation} has no event type");
        }
    }

    /// <summary>
    /// Gives null, and not an empty list, if there is no provider or it has no rewards.
    /// </summary>
    private GameEventMetaData? GenerateMetaData() => rewardsProvider?.FlushRewards() is not { Count: > 0 } rewards ? null : new()
    {
        rewards = rewards.ConvertAll(reward => new GameEventReward { type = $"{reward.Type}", id = reward.Id, amount = reward.Amount, category = reward.ResourceCategory?.ToString() }),
    };
}

/// <summary>Sends social requests and requests without side effects, each of them alone.</summary>
/// <param name="sender">Null in scenes without a server.</param>
public sealed class PlayerEventSink(ClientAPI? clientApi, PlayerEventSender? sender) : IEventSink
{
    public void Send(string type, JObject? data, GameEventSettings settings, Action<JToken?, Error?>? done)
    {
        // Creates the object if the caller has no data, because the progress needs a place.
        // Otherwise the caller's own object is changed, and an existing "progress" key is
        // overwritten.
        data ??= [];
        // The answer may depend on the progress, for instance the place in a ranking after a match.
        if (clientApi?.TellProgress() is { } progress) data["progress"] = progress;
        // Without a sender the callback gets the error before Send returns. With one, only the
        // isCheat flag is passed on; the other settings have no effect here.
        if (sender is null) done?.Invoke(null, TransportErrors.New(TransportErrors.Unreachable));
        else sender.Send<JObject>(type, data, (answer, error) => done?.Invoke(answer, error), settings.HasFlag(GameEventSettings.isCheat));
    }

    public object? Answer(string operation)
    {
        switch (operation)
        {
            // The comparison with true makes a missing client count as not connected.
            case nameof(IPlayerEventService.IsConnected): return clientApi?.IsConnected() == true;
            case nameof(IPlayerEventService.GetLoginUserId): return clientApi?.GetLoginUser().userId;
            case nameof(IPlayerEventService.StopAllRetries): sender?.StopAllRetries(); return null;
            default: throw new NotSupportedException($"{operation} has no event type");
        }
    }
}
