using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient;

/// <summary>Writes to the player: what is new to somebody who has come that far, and presents for those who stay.</summary>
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

        // Whoever was away, or has come far at once, finds what has been waiting for them.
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
        // The same for ever, so that nobody gets it twice who has lost what is remembered here.
        item.id = new(LocalContext.GetId($"letter/{letter.id}"));
        item.createdAt = at.ToMillisSince1970Long();
        // Nobody asks to join who has fought for the player for weeks.
        var isKnown = item is RewardedInfoUserInboxItem { rewards: { } presents } && presents.Exists(it => it is { type: RewardType.Hero, id: { } hero } && units.HasUnit(hero));
        (item.icon, item.senderKey) = (letter.icon, letter.sender);
        (item.titleKey, item.bodyKey) = isKnown ? ("Letters/recruitKnown_title", "Letters/recruitKnown_body") : ($"Letters/{letter.id}_title", $"Letters/{letter.id}_body");
        return item;
    }
}
