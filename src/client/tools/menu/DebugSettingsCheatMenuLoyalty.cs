/*
 * Shows the player's loyalty tier, points and unclaimed points, and lets a developer set or claim
 * them. Elements first lists the tasks of the programme's quests, then the three input fields,
 * then each tier with its milestones. Typed texts stay in the fields until HandleOnOpened drops
 * them, which happens on opening, on REFRESH and after each change made through Do.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>Changes the player's progress in the loyalty programme, if there is one.</summary>
public sealed class DebugSettingsCheatMenuLoyalty : DebugPanel
{
    private const string Missing = "Tier is NULL";

    /// <summary>
    /// Null means that nothing was typed, so the field shows the present value and Read returns it.
    /// </summary>
    private string? _tier, _points, _unclaimed;

    public override string Name => "Loyalty";
    public override int Order => 48;
    /// <summary>
    /// The first tier decides: without it the panel is not listed, even if later tiers exist.
    /// </summary>
    public override bool IsThere => Loyalty.GetLoyaltyConfig().GetTier(0) != null;

    private LoyaltyProgression Loyalty => Menus.Player.LoyaltyProgression;
    private LoyaltyProgressionData Data => Local.Data.loyalty;

    public override IEnumerable<DebugElement> Elements
    {
        get
        {
            // The list is filled at once, so the obstacles and claim marks below are those of this
            // read.
            List<DebugElement> all = [];
            foreach (var quest in GetQuests())
                all.AddRange([new DebugHeading($"Quest: {DebugQuestsPanel.NameOf(quest)}"), .. DebugQuestsPanel.GetTasks(Menus.Player.questProgression, quest)]);
            all.AddRange([
                new DebugHeading("Tier, points and unclaimed points"),
                new DebugInput("Tier:", () => _tier ?? $"{Data.tier}", text => _tier = text), new DebugInput("Points:", () => _points ?? $"{Data.pointsOnTier}", text => _points = text),
                new DebugInput("Unclaimed:", () => _unclaimed ?? $"{Data.unclaimedPoints}", text => _unclaimed = text),
                new DebugButton("SET", () =>
                {
                    // All three texts must be numbers of 0 or more, or nothing is set. On tier 2
                    // with 30 unclaimed points, typing only "120" as points calls Set(2, 120, 30);
                    // typing "-5" anywhere does nothing.
                    if (Read(_tier, Data.tier) is { } tier && Read(_points, Data.pointsOnTier) is { } points && Read(_unclaimed, Data.unclaimedPoints) is { } unclaimed) Set(tier, points, unclaimed);
                }),
                new DebugButton("REFRESH", HandleOnOpened), Button("CLAIM UNCLAIMED", Data.unclaimedPoints > 0 ? null : "There are none.", () => Do(Loyalty.Cheat_ClaimUnclaimedLoyaltyPoints)),
                new DebugButton("Add to the unclaimed", () => Do(() => Loyalty.Cheat_AddUnclaimedLoyaltyPoints(Read(_unclaimed, Data.unclaimedPoints) ?? 0))),
            ]);
            // Tiers and milestones are addressed by positions from 0. A gap gets a line of its own
            // instead of ending the list, so the later ones keep their numbers.
            foreach (var at in Enumerable.Range(0, Loyalty.GetLoyaltyConfig().GetNumTiers()))
            {
                if (Loyalty.GetLoyaltyConfig().GetTier(at) is not { } tier)
                {
                    all.Add(new DebugHeading($"Tier {at} {Missing}"));
                    continue;
                }
                // Moves the player to this tier with the present points, but sets the unclaimed
                // ones to 0.
                all.AddRange([new DebugHeading($"Tier {at}"), Button("SET", at == Data.tier ? "The player is there." : null, () => Set(at, Data.pointsOnTier, 0))]);
                foreach (var place in Enumerable.Range(0, tier.GetNumMilestones()))
                {
                    if (tier.GetMilestone(place) is not { } milestone)
                    {
                        all.Add(new DebugText(() => Missing));
                        continue;
                    }
                    // Decides the button with the next check: claimed and unreached milestones
                    // each switch it off with their own reason, and only a claimable one leaves it
                    // on. SET takes the milestone's own points, so with 500 on tier 1 it calls
                    // Set(1, 500, 0).
                    var isClaimed = Data.HasClaimedMilestone(Loyalty.GetLoyaltyConfig(), at, place);
                    all.AddRange([
                        new DebugText(() => $"{place} [{milestone.points}]: {milestone.milestoneId}{(isClaimed ? "(C)" : "")}"),
                        Button("CLAIM", isClaimed ? "It is claimed." : Data.HasClaimableMilestone(Loyalty.GetLoyaltyConfig(), at, place) ? null : "It is not reached.", () => Do(() => Loyalty.Cheat_ClaimMilestone(at, place))),
                        new DebugButton("SET", () => Set(at, milestone.points, 0)),
                    ]);
                }
            }
            return all;
        }
    }

    /// <summary>The fields start with the present values.</summary>
    public override void HandleOnOpened() => (_tier, _points, _unclaimed) = (null, null, null);

    /// <param name="obstacle">The reason why the button is switched off; null if it works. The panel has to be filled again when it changes.</param>
    private static DebugButton Button(string text, string? obstacle, Action onTap) => new(text, onTap) { Obstacle = () => obstacle, IsOff = obstacle != null };

    /// <summary>Returns the quests of the first live event that belongs to the programme.</summary>
    private IEnumerable<IQuestModel> GetQuests() =>
        Menus.Player.LiveEventsProgression.GetAllCurrentlyActiveLiveEventsWithModuleOfType<LoyaltyProgramEventModuleData>() is [var first, ..]
            ? Menus.Player.questProgression.GetLiveEventQuestModels(first.liveEventId) : [];

    /// <summary>Returns the typed number, the present one if nothing was typed, or null if the text is no number.</summary>
    private static int? Read(string? text, int now) => text is null ? now : int.TryParse(text, out var number) && number >= 0 ? number : null;

    private void Set(int tier, int points, int unclaimed) => Do(() => Loyalty.Cheat_SetLoyaltyTiersAndPoints(tier, points, unclaimed));

    private void Do(Action change)
    {
        // The change comes first; then the typed texts are dropped, so that the fields show the
        // new values instead of the old input.
        change();
        HandleOnOpened();
    }
}
