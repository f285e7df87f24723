using Art;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The texts for an entry in a list of chances. Parts that are not needed are empty.</summary>
public readonly record struct DropChanceTexts(string Multiplier, string Probability, string Amount, string Title)
{
    private const double Certain = 0.000001;

    /// <summary>All parts in one line.</summary>
    public override string ToString() => string.Concat(((string[])[Multiplier, Probability, Amount]).Where(it => it != "").Select(it => it + " ")) + Title;

    /// <param name="title">Returns the name of the reward for an amount.</param>
    public static DropChanceTexts GetEntryTexts(DropChanceEntry entry, int multiplier, bool isTopLevel, DropTableType? type, Func<int, string> title)
    {
        var hasRange = entry.MinAmount != null && entry.MaxAmount != null && entry.MinAmount != entry.MaxAmount;
        var isPossible = Math.Abs(entry.Probability - 1) > Certain;
        return hasRange || isPossible || type != null && type != DropTableType.Draft
            ? GenerateDroptableTexts(entry, multiplier, !isTopLevel || isPossible, title) : GenerateRewardTexts(entry, multiplier, type == DropTableType.Draft, title);
    }

    private static DropChanceTexts GenerateDroptableTexts(DropChanceEntry entry, int multiplier, bool showsChance, Func<int, string> title)
    {
        var (min, max) = (entry.MinAmount ?? entry.MaxAmount, entry.MaxAmount);
        var amount = max > min ? $"{min}-{max}" : min > 1 ? $"{min}" : "";
        return new(multiplier >= 2 ? $"{multiplier}x" : "", showsChance ? Percent(entry.Probability) : "", amount, title(amount != "" ? min!.Value : 1).Trim());
    }

    private static DropChanceTexts GenerateRewardTexts(DropChanceEntry entry, int multiplier, bool isDraft, Func<int, string> title)
    {
        if (isDraft)
        {
            var amount = entry.MinAmount ?? entry.MaxAmount ?? entry.Reward.Amount;
            return new($"{multiplier}x", "", $"{amount}", title(amount));
        }
        var all = multiplier * (entry.MinAmount ?? 1);
        return new($"{all}x", "", "", title(all));
    }

    /// <summary>Joins equal entries and adds up their chances, when only one of the entries is drawn. Entries that are drawn independently stay separate.</summary>
    public static IEnumerable<DropChanceEntry> Join(IReadOnlyCollection<DropChanceEntry> entries) => entries.Sum(it => it.Probability) > 1 + Certain ? entries
        : entries.GroupBy(it => it.Entries != null ? (object)it : (it.Id, it.MinAmount, it.MaxAmount)).Select(same => same.Count() == 1 ? same.First() : new()
        {
            Reward = same.First().Reward, Id = same.First().Id, Probability = same.Sum(it => it.Probability), MinAmount = same.First().MinAmount, MaxAmount = same.First().MaxAmount,
            HasHardcodedDrops = same.Any(it => it.HasHardcodedDrops),
        });

    public static string Percent(double probability, string fraction = "F2")
    {
        var percent = probability * 100;
        return percent.ToString(percent % 1 == 0 ? "F0" : fraction, Numbers.Format) + "%";
    }
}

/// <summary>A kind of rewards that players see as one, such as heroes, shards or books.</summary>
internal sealed record DropChanceKind(string Name, string Thing, string Rarity)
{
    public string Term => $"UI/DropChances_{Name}";
    public Sprite Picture => Thing == "" ? Engine.Views.Theme.Icon("people")! : ThingArt.Get(Thing, Rarity);

    public static DropChanceKind Of(Reward reward) => reward.Type switch
    {
        RewardType.Hero => new("Heroes", "", ""), RewardType.Resource when reward.ResourceCategory == ResourceCategory.Shards => new("Shards", "shards", "epic"),
        RewardType.Resource => new("Resources", "coins", "legendary"), RewardType.Upgrade => new("Upgrades", "blade", "rare"), RewardType.XpBook => new("Books", "book", "rare"),
        RewardType.Item => new("Items", "hammer", "epic"), _ => new("Others", "chest", "legendary"),
    };

    /// <summary>The chance of each kind. Entries of nested tables are included.</summary>
    public static IEnumerable<(DropChanceKind Kind, double Chance)> GetShares(IEnumerable<DropChanceEntry> entries) =>
        entries.SelectMany(it => it.Entries ?? [it]).GroupBy(it => Of(it.Reward)).Select(kind => (kind.Key, Math.Round(kind.Sum(it => it.Probability), 6)));
}
