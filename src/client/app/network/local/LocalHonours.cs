/*
 * Answers the claim by rolling for the rewards the chosen hero can get and putting the winners
 * into an inbox item, which the answer also carries.
 */
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>After beating a new wave the player can honour one of his heroes, and gets the reward that the content has for that hero.</summary>
public sealed class LocalHonours : ILocalFeature
{
    public IReadOnlyList<string> Events => ["CLAIM_HONOR_YOUR_HEROES"];

    public object? Answer(string type, JObject data, LocalContext context)
    {
        if (context.Player is not { } player) throw new LocalRefusal("not_available");
        var hero = player.UnitProgression.GetUnit((string)data["unitId"]!);
        // FindIndex gives -1 if no track fits the hero's alliance; the first track is used then.
        var track = context.Config.battles.waves!.tracks.FindIndex(it => it.allowedGrandAlliance == hero.GetProperties().GrandAllianceId);
        // A repeated claim has the same name and so the same ID, and LocalInbox doesn't add it
        // twice.
        var name = $"honour/{context.Seed}/{data["id"]}";
        var random = LocalContext.GetRandom(name);
        // Each reward is rolled separately: a probability of 25 wins with draws below 0.25. The
        // item can also end up empty.
        DelayedRewardsInboxItem item = new()
        {
            id = new(LocalContext.GetId(name)), type = nameof(InboxItemType.delayedRewards), source = DelayedRewardsSource.HonorYourHeroes,
            rewards = [.. player.WavesProgression.CalculatePossibleRewardsOfHonorYourHeroes(Math.Max(track, 0), hero)
                .Where(it => random.NextDouble() * 100 < it.Probability).Select(it => it.Reward!)
                .Select(reward => new RewardDto { type = reward.Type, id = reward.Id, amount = reward.Amount, resourceCategory = reward.ResourceCategory })],
        };
        LocalInbox.Add(context, item, tell: false);
        return new DelayedRewardResponseDto { inboxItem = item };
    }
}
