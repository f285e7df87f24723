using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Sends messages to the player: news about features that he has reached, and gifts for staying in the game.</summary>
public sealed class LocalLetters : ILocalFeature
{
    private const string SentKey = "letters";
    private static readonly TimeSpan _morning = TimeSpan.FromHours(8);

    public IReadOnlyList<string> Events => [];
    public object? Answer(string type, JObject data, LocalContext context) => null;

    public void CatchUp(LocalContext context)
    {
        var firstDay = context.Get<DateTime?>(LocalContext.FirstDayKey) ?? context.Now.Date;
        context.Set(LocalContext.FirstDayKey, firstDay);
        var sent = context.Get<List<string>>(SentKey) ?? [];
        var battles = context.Save.campaigns.data.Values.SelectMany(type => type.Values).Sum(campaign => campaign.campaignLevels.Count(level => level.GetWins() > 0));
        LootCalculator loot = new(context.Config, new NullLogger());
        foreach (var letter in context.Content.Server.letters.Where(it => !sent.Contains(it.id) && battles >= it.battles && (context.Now.Date - firstDay).TotalDays >= it.days))
        {
            sent.Add(letter.id);
            LocalInbox.Add(context, Write(letter, GetTime(letter), loot, context.Save.units));
        }
        context.Set(SentKey, sent);

        // Returns the time of a message. A player who was away gets all that are due.
        DateTime GetTime(LetterDto letter)
        {
            var sinceThen = context.Now - firstDay;
            if (sinceThen < TimeSpan.FromDays(1)) return context.Now;
            var (won, due) = (firstDay + sinceThen * ((double)letter.battles / Math.Max(1, battles)), firstDay.AddDays(letter.days) + _morning);
            return won > due ? won : due < context.Now ? due : context.Now;
        }
    }

    private static IInboxItem Write(LetterDto letter, DateTime at, ILootCalculator loot, UnitProgressionData units)
    {
        ATextInboxItem item = letter.rewards is { Count: > 0 } rewards
            ? new RewardedInfoUserInboxItem { type = nameof(InboxItemType.userRewardedInfo), rewards = rewards.ConvertAll(it => loot.GetRewardDto(it.GetStringValue()!)) }
            : new InfoUserInboxItem { type = nameof(InboxItemType.userInfo) };
        // The ID never changes, so that a message isn't sent twice after stored data was lost.
        item.id = new(LocalContext.GetId($"letter/{letter.id}"));
        item.createdAt = at.ToMillisSince1970Long();
        // A hero who already belongs to the player doesn't ask to join.
        var isKnown = item is RewardedInfoUserInboxItem { rewards: { } presents } && presents.Exists(it => it is { type: RewardType.Hero, id: { } hero } && units.HasUnit(hero));
        (item.icon, item.senderKey) = (letter.icon, letter.sender);
        (item.titleKey, item.bodyKey) = isKnown ? ("Letters/recruitKnown_title", "Letters/recruitKnown_body") : ($"Letters/{letter.id}_title", $"Letters/{letter.id}_body");
        return item;
    }
}
