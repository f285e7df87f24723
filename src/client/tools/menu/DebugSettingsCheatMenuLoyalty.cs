using KalnMeta;

namespace KalnClient;

/// <summary>The loyalty programme, where there is one.</summary>
public sealed class DebugSettingsCheatMenuLoyalty : DebugPanel
{
    private string? _tier, _points, _unclaimed;

    public override string Name => "Loyalty";
    public override int Order => 48;
    public override bool IsThere => Loyalty.GetLoyaltyConfig().GetTier(0) != null;

    private LoyaltyProgression Loyalty => Menus.Player.LoyaltyProgression;
    private LoyaltyProgressionData Data => Local.Data.loyalty;

    public override IEnumerable<DebugElement> Elements
    {
        get
        {
            List<DebugElement> all =
            [
                new DebugText(() => $"Tier {Data.GetTier()}, {Data.GetPointsOnTier()} points, {Data.GetUnclaimedPoints()} unclaimed"),
                new DebugInput("Tier", () => _tier ?? $"{Data.tier}", text => _tier = text), new DebugInput("Points", () => _points ?? $"{Data.pointsOnTier}", text => _points = text),
                new DebugInput("Unclaimed points", () => _unclaimed ?? $"{Data.unclaimedPoints}", text => _unclaimed = text),
                new DebugButton("Set", () =>
                {
                    if (Read(_tier, Data.tier) is { } tier && Read(_points, Data.pointsOnTier) is { } points && Read(_unclaimed, Data.unclaimedPoints) is { } unclaimed) Set(tier, points, unclaimed);
                }),
                new DebugButton("Refresh", HandleOnOpened),
                new DebugButton("Add to the unclaimed", () => Do(() => Loyalty.Cheat_AddUnclaimedLoyaltyPoints(Read(_unclaimed, Data.unclaimedPoints) ?? 0))),
                .. Data.unclaimedPoints > 0 ? [new DebugButton("Claim unclaimed", () => Do(Loyalty.Cheat_ClaimUnclaimedLoyaltyPoints))] : Array.Empty<DebugElement>(),
            ];
            for (var index = 0; index < Loyalty.GetLoyaltyConfig().GetNumTiers(); index++)
            {
                if (Loyalty.GetLoyaltyConfig().GetTier(index) is not { } tier)
                {
                    all.Add(new DebugHeading($"Tier {index} Tier is NULL"));
                    continue;
                }
                var at = index;
                all.Add(new DebugHeading($"Tier {at}{(at == Data.tier ? ", now" : "")}"));
                if (at != Data.tier) all.Add(new DebugButton($"To tier {at}", () => Set(at, Data.pointsOnTier, 0)));
                foreach (var place in Enumerable.Range(0, tier.GetNumMilestones()))
                {
                    if (tier.GetMilestone(place) is not { } milestone)
                    {
                        all.Add(new DebugHeading($"Milestone {place} is NULL"));
                        continue;
                    }
                    var (isClaimed, isClaimable) = (Data.HasClaimedMilestone(Loyalty.GetLoyaltyConfig(), at, place), Data.HasClaimableMilestone(Loyalty.GetLoyaltyConfig(), at, place));
                    all.Add(new DebugButton($"To {milestone.points} points", () => Set(at, milestone.points, 0))
                        { Note = $"{place}: {milestone.milestoneId}, {(isClaimed ? "claimed" : isClaimable ? "can be claimed" : "not reached")}" });
                    if (isClaimable) all.Add(new DebugButton($"Claim {milestone.milestoneId}", () => Do(() => Loyalty.Cheat_ClaimMilestone(at, place))));
                }
            }
            foreach (var quest in GetQuests())
                all.AddRange([new DebugHeading($"Quest: {DebugQuestsPanel.NameOf(quest)}"), .. DebugQuestsPanel.GetTasks(Menus.Player.questProgression, quest)]);
            return all;
        }
    }

    /// <summary>The fields say how things are.</summary>
    public override void HandleOnOpened() => (_tier, _points, _unclaimed) = (null, null, null);

    /// <summary>Of the first live event that belongs to the programme.</summary>
    private IEnumerable<IQuestModel> GetQuests() =>
        Menus.Player.LiveEventsProgression.GetAllCurrentlyActiveLiveEventsWithModuleOfType<LoyaltyProgramEventModuleData>() is [var first, ..]
            ? Menus.Player.questProgression.GetLiveEventQuestModels(first.liveEventId) : [];

    /// <summary>What nobody has typed stays.</summary>
    private static int? Read(string? text, int now) => text is null ? now : int.TryParse(text, out var number) && number >= 0 ? number : null;

    private void Set(int tier, int points, int unclaimed) => Do(() => Loyalty.Cheat_SetLoyaltyTiersAndPoints(tier, points, unclaimed));

    private void Do(Action change)
    {
        change();
        HandleOnOpened();
    }
}
