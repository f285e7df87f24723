using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Writes to whoever took part in a hero's event, once it is over, how far they came.</summary>
public sealed class LiveEventFarewells : ILocalFeature
{
    public IReadOnlyList<string> Events => [];
    public object? Answer(string type, JObject data, LocalContext context) => null;

    public void CatchUp(LocalContext context)
    {
        foreach (var liveEvent in context.Save.liveEvents.GetLiveEvents().Where(it => it.GetState(context.TimeSource) is LiveEventState.Grace or LiveEventState.Inactive))
        {
            if (Write(liveEvent, context.Config) is not { } letter) continue;
            (letter.id, letter.createdAt) = (new(LocalContext.GetId($"farewell/{liveEvent.liveEventId.GetStringValue()}")), context.Now.ToMillisSince1970Long());
            LocalInbox.Add(context, letter);
        }
    }

    /// <returns>None for those who have no points, and for other events.</returns>
    private static AUserInboxItem? Write(LiveEventProgressionData liveEvent, GameConfigDto config)
    {
        if (liveEvent.TryGetComponent<LinearHeroEventModuleData>(out var linear))
        {
            var road = config.liveEvents?.kalnLiveEventConfigs?.OfType<LinearHeroEventConfigDataDto>().FirstOrDefault(it => it.eventName == linear.liveEventConfigId);
            var most = road?.milestones.Max(it => it.scorePoints) ?? 0;
            var points = Math.Min(linear.GetTotalAccumulatedScore(), most);
            return points <= 0 ? null : new LinearHeroEventEndInfoInboxItem { type = nameof(InboxItemType.lheEndInfo), unitId = road!.unitId, amount = points, maxAmount = most };
        }
        if (liveEvent.TryGetComponent<LegendaryHeroEventDataModule>(out var legend) && liveEvent.TryGetComponent<TieredProgressRewardsEventModuleData>(out var track))
        {
            var most = config.loot.tieredProgressRewards?.GetValueOrDefault(track.progressRewardsConfigId)?.Max(tier => tier.requiredProgress) ?? 0;
            var points = Math.Min(legend.GetCurrentProgress(null), most);
            return points <= 0 ? null : new LegendaryEventEndInfoInboxItem { type = nameof(InboxItemType.legEndInfo), unitId = legend.unlockableHero.heroId, points = points, maxPoints = most };
        }
        return null;
    }
}
