using KalnMeta;

namespace KalnClient;

/// <summary>A place in a list of places, with the callback that takes the player there.</summary>
/// <param name="QuestTask">The task of a quest that the place helps with; null outside quests.</param>
public sealed record WhereToFindLocationWidgetData(
    QuestTask? QuestTask, WhereToFindData WhereToFindData, Action<WhereToFindLocationWidgetData> OnGoToTappedCallback, WhereToFindDataSource WhereToFindDataSource)
{
    public WhereToFindLocationWidgetData(WhereToFindData whereToFindData, Action<WhereToFindLocationWidgetData> onGoToTappedCallback, WhereToFindDataSource whereToFindDataSource)
        : this(null, whereToFindData, onGoToTappedCallback, whereToFindDataSource) { }

    public void OnGoToTapped() => OnGoToTappedCallback(this);
}
