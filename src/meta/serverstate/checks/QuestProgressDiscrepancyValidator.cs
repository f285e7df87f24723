/*
 * Decides whether the server's and the client's quests disagree; true means they do. The state
 * overload passes its lists to the list overload, which may skip the check. Otherwise CheckPairs
 * gets the ids to match by and a callback for each case: server only, client only, both.
 */
using static KalnMeta.DiscrepancyValidatorUtils;

namespace KalnMeta;

/// <summary>Compares quests. A quest that only one side has is a difference only if it has progress and is not claimed.</summary>
public static class QuestProgressDiscrepancyValidator
{
    public static bool CheckForQuestDiscrepancy(QuestStateDto serverQuests, QuestStateDto localQuests) => CheckForQuestDiscrepancy(serverQuests.quests, localQuests.quests);

    public static bool CheckForQuestDiscrepancy(List<QuestData>? serverQuests, List<QuestData>? localQuests) => !SkipCheck(serverQuests, localQuests) && CheckPairs(
        serverQuests, localQuests, server => server.id, local => local.id,
        server => HasProgressAndNotClaimed(server) && Report($"Server has a quest in progress not found on client: {server.id.GetStringValue()}"),
        local => HasProgressAndNotClaimed(local) && Report($"Client has a quest in progress not found on server: {local.id.GetStringValue()}"),
        CheckForQuestPairDiscrepancy);

    private static bool CheckForQuestPairDiscrepancy(QuestData server, QuestData local)
    {
        // Zip stops at the shorter list, so without this return extra tasks would go unnoticed.
        if (server.tasks.Count != local.tasks.Count) return true;
        // Tasks are compared by position: amounts 3, 5 against 3, 4 give index 1, equal amounts
        // give -1.
        int i = server.tasks.Zip(local.tasks).ToList().FindIndex(task => task.First.amount != task.Second.amount);
        return i >= 0 && Report(
            $"Server and client quest progress is different. Quest id: {server.id.GetStringValue()}, Quest name: {server.name.GetStringValue()}, Task type: {server.tasks[i].type}, "
            + $"Client progress: {local.tasks[i].amount}, Server progress: {server.tasks[i].amount}");
    }

    private static bool HasProgressAndNotClaimed(QuestData quest) => quest.claimedAt == null && quest.tasks.Exists(task => task.amount > 0);
}
