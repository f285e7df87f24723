/*
 * Answers quest and login events from one quest state built on the player's save, and replies to
 * each event with that whole state.
 */
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Quests and login bonuses. All their data is in the player's own progress.</summary>
public sealed class LocalQuestBoard : ILocalFeature
{
    public IReadOnlyList<string> Events => ["FETCH_QUESTS", "CLAIM_QUEST", "REPLACE_QUEST", "CLAIM_DAILY_LOGIN_BONUS"];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        LocalQuests quests = new(context.Content.Server, context.Config, context.TimeSource, context.Save.quests, context.Seed);
        var state = context.Together(quests.GetState);
        if (type == "FETCH_QUESTS") quests.Renew(state);
        else if (type == "CLAIM_QUEST") LocalLiveEvents.MarkQuestAsClaimed(context, (string?)data["questId"] ?? "");
        else if (type == "REPLACE_QUEST") quests.Replace(state, new((string?)data["questId"]));
        // A login bonus claim matches none of the branches above, so it only gets the current
        // state back.
        return new FetchQuestsResponseDto { quests = state };
    }
}
