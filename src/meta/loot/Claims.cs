using KalnCore;

namespace KalnMeta;

/// <summary>The one way to whatever is rolled for the player: here, where the server repeats it, or by the server alone.</summary>
public static class Claims
{
    /// <summary>What is rolled from now on can be repeated.</summary>
    /// <returns>From this seed. It is read before anything else can roll.</returns>
    public static int Renew(this IRandomGenerator random)
    {
        random.Initialize();
        return random.GetSeed();
    }

    /// <summary>The player has the loot at once.</summary>
    /// <param name="take">Marks it as claimed and rolls. Nothing is saved before all of it is done.</param>
    /// <param name="tell">Tells the server, which repeats the roll from the seed. Quests have heard of it by then.</param>
    public static T Claim<T>(this MetaServices services, Func<IRandomGenerator, T> take, Action<T, int> tell)
    {
        int seed = services.Random.Renew();
        T loot = take(services.Random);
        tell(loot, seed);
        services.Save.Save(UserProgressionSaveType.All);
        return loot;
    }

    /// <summary>
    /// For what only the server can roll. It lies in the inbox before anybody hears of it, so that it is neither lost nor claimed twice, whatever happens
    /// to whoever has asked.
    /// </summary>
    /// <param name="caller">Names the claim in the log.</param>
    /// <param name="gameEvent">Names what the server refused there, where the caller does not tell.</param>
    /// <param name="answer">Goes to the log when it brings nothing.</param>
    /// <param name="item">None when the answer has none.</param>
    /// <param name="undo">Gives back what the player paid for it when the server refuses. Without it the server is asked how things stand.</param>
    /// <param name="isValid">Whether it is what was asked for.</param>
    /// <returns>None when there is nothing to claim.</returns>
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
        // Only the server knows what it has taken.
        else services.Account.SyncGameState();
        return null;
    }
}
