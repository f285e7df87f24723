using KalnCore;

namespace KalnMeta;

/// <summary>Draws and claims rewards. All claims go through here: either the game draws and the server repeats it, or the server alone draws.</summary>
public static class Claims
{
    /// <summary>Starts a new sequence of random numbers, so that the server can repeat the draws that follow.</summary>
    /// <returns>The seed of the sequence. It is read at once, before another draw.</returns>
    public static int Renew(this IRandomGenerator random)
    {
        random.Initialize();
        return random.GetSeed();
    }

    /// <summary>Claims something that the game draws itself. The player has the loot at once.</summary>
    /// <param name="take">Marks the reward as claimed and draws the loot. The state is saved only afterwards.</param>
    /// <param name="tell">Tells the server, which repeats the draw with the seed. Quests have been told before.</param>
    public static T Claim<T>(this MetaServices services, Func<IRandomGenerator, T> take, Action<T, int> tell)
    {
        int seed = services.Random.Renew();
        T loot = take(services.Random);
        tell(loot, seed);
        services.Save.Save(UserProgressionSaveType.All);
        return loot;
    }

    /// <summary>
    /// Handles the server's answer to a claim that only the server can draw. The delivery is put into the inbox before the caller is told, so that it can be neither lost nor claimed twice.
    /// </summary>
    /// <param name="caller">The name of the claim in the log.</param>
    /// <param name="gameEvent">The name of the refused event in the log, for callers that do not log it themselves.</param>
    /// <param name="answer">The whole answer, which is logged when it contains no delivery.</param>
    /// <param name="item">The delivery in the answer; null if there is none.</param>
    /// <param name="undo">Gives back what the player has paid, after a refusal. Without it the player's state is fetched instead.</param>
    /// <param name="isValid">Whether the delivery is what was asked for.</param>
    /// <returns>Null when there is nothing to claim.</returns>
    public static T? Receive<T>(
        this IInboxProgression inbox, MetaServices services, LogTopic topic, string caller, object? answer, T? item, Error? error, Action? undo, string gameEvent = "", bool isValid = true) where T : class, IInboxItem
    {
        if (error == null && isValid && item != null)
        {
            inbox.AddInboxItemLocallyIfNotExistent(item);
            return item;
        }
        services.Logger.Log(
            caller + (error != null ? $": {gameEvent}GameEvent Error" : ": Invalid server response"), topic, LogLevel.Error, StackDict.New("dto", answer, "error", error));
        if (error != null && undo != null) undo();
        // Only the server knows what it has taken, so the state is fetched.
        else services.Account.SyncGameState();
        return null;
    }
}
