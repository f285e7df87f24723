using KalnMeta;

namespace KalnClient;

/// <summary>A place in a list of such, and what its owner does when the player wants to go there.</summary>
/// <param name="QuestTask">Which the place moves on, if it is about one.</param>
public sealed record WhereToFindLocationWidgetData(
    QuestTask? QuestTask, WhereToFindData WhereToFindData, Action<WhereToFindLocationWidgetData> OnGoToTappedCallback, WhereToFindDataSource WhereToFindDataSource)
{
    public WhereToFindLocationWidgetData(WhereToFindData whereToFindData, Action<WhereToFindLocationWidgetData> onGoToTappedCallback, WhereToFindDataSource whereToFindDataSource)
        : this(null, whereToFindData, onGoToTappedCallback, whereToFindDataSource) { }

    public void OnGoToTapped() => OnGoToTappedCallback(this);
}
