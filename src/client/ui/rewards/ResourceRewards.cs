/*
 * Turns a resource reward into what the interface shows for it: its name, its description, its
 * look and the extra rows of its tooltip. The methods keep no state and choose by the reward's
 * category; for global resources the id then decides, read as a resource type or compared with the
 * names of event shards. Text hands hero shards on to ShardsText, which relies on NeededShards,
 * while Look gets its pictures, emblems and colours through the private helpers. Title, Name, Text
 * and Look cope without a player and then leave out what depends on progress, but Explain,
 * HeroesFor, CapOf, IsFull and NeededShards need one.
 */
using Art;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The kinds of resources, which are named, explained and drawn by their category.</summary>
internal static class ResourceRewards
{
    /// <summary>What heroes of a people, an alliance or an event need is named as a kind of thing, however much of it comes.</summary>
    public static Words Title(Reward reward, UserProgression? _) => Name(
        reward, reward.ResourceCategory is ResourceCategory.AffinityCoins or ResourceCategory.FactionCoins or ResourceCategory.machinesOfWarToken || reward.ResourceCategory?.IsAbilityToken() == true
            || reward.ResourceCategory?.IsHeroAscensionOrb() == true || reward.Id is nameof(ResourceType.hreShards) or nameof(ResourceType.legendaryEventShards) ? 2 : reward.Amount);

    /// <param name="amount">Names follow it.</param>
    public static Words Name(Reward reward, int amount)
    {
        // Nobody could tell the player what an unknown resource is.
        if (reward.ResourceCategory is not { } category || category == ResourceCategory.Global && !reward.TryGetResourceType(out _)) return Words.None;
        // Handed over empty and read only after the term has been fetched, so that the values
        // which belong to the term reach the words. Building the words before that call would lose
        // them.
        StringReplaceParameters parameters = new();
        // The amount affects the wording and need not be the reward's own. Title passes 2 for
        // kinds of things, so a single faction coin is named as two would be.
        var term = KalnLocalization.Resources.ResourceTitleTerm(parameters, category, reward.Id ?? "", amount, null);
        // Only the string parameters are carried over, widened to objects because the words also
        // take numbers as values.
        return new(term, [.. parameters.stringParameters.Select(it => (it.Key, (object?)it.Value))]);
    }

    /// <summary>
    /// Describes what the resource is for. The player matters only for shards, where the owned
    /// amount and the next cost are told, and for event shards, where the hero of the running event
    /// is named.
    /// </summary>
    public static Words Text(Reward reward, UserProgression? player)
    {
        var id = reward.Id ?? "";
        // The order of the cases counts. Event shards are tried with their hero first and fall to
        // the plain global description when HeroOf finds no player or no visible event. The
        // general case near the end builds its term from the category's own name, so FactionCoins
        // reads Resources/FactionCoins_Description, and renaming that enum member would change the
        // term. It passes the alliance name for whatever category arrives there, whether or not
        // the id is an alliance.
        return reward.ResourceCategory switch
        {
            ResourceCategory.Global when HeroOf(id, player) is { } hero => new(KalnLocalization.Resources.DescriptionTerm(id, hero), ("UNIT", Hero(hero))),
            ResourceCategory.Global => new(KalnLocalization.Resources.DescriptionTerm(id, null)),
            ResourceCategory.Shards => ShardsText(id, player),
            ResourceCategory.ItemAscensionResource => new($"Resources/ItemAscensionResource{id}_Description"),
            { } category => new($"Resources/{category}_Description", ("GRAND_ALLIANCE", KalnLocalization.Units.GrandAllianceNameTerm(id))),
            null => Words.None,
        };
    }

    /// <summary>
    /// Chooses picture, rarity and decoration. A reward without a category, or affinity coins whose
    /// id is no known affinity, get the default look.
    /// </summary>
    public static RewardLook Look(Reward reward, UserProgression? player)
    {
        // This rarity is not used for every category: shards and laurels take the base rarity of
        // their hero, ascension items read theirs from the id, and global resources get a fixed
        // one from LookOf.
        var (id, rarity) = (reward.Id ?? "", reward.GetRarity(player));
        // The named categories come before the two guarded ones, and the last case takes the rest.
        // There, an id that is a resource type gets the look from LookOf with its large sprite,
        // plus a faction emblem for event money; any other id becomes an item icon without rarity.
        // For ascension items the id must match a rarity's name exactly, including case: "Rare"
        // gives Rare, while "rare" falls back to Common.
        return reward.ResourceCategory switch
        {
            // Without a category nobody knows what it is.
            null => default,
            ResourceCategory.Shards => new(RewardWidget.PictureOf(id), RarityOfHero(id, player), "shards", IsFace: true),
            ResourceCategory.Laurel => new(RewardWidget.PictureOf(id), RarityOfHero(id, player), "badge", IsFace: true),
            ResourceCategory.HeroEpicCoins or ResourceCategory.HeroLegendaryCoins => new(RewardWidget.PictureOf(id), rarity, "coins", IsFace: true),
            ResourceCategory.FactionCoins => RewardKinds.Thing("coins", rarity).As(KalnVisuals.FactionCoinsSprite(id)) with { Emblem = KalnVisuals.FactionSprite(id) },
            ResourceCategory.LegendaryEventShardsInternal => LookOf(ResourceType.legendaryEventShards, reward.Amount),
            ResourceCategory.AffinityCoins => NamingConventions_Resources.GetUnitAffinity(id) is { } affinity
                ? RewardKinds.Thing("coins", rarity).As(KalnVisuals.AffinityCoinsSprite(affinity)) with { Sign = "shield", SignColor = affinity switch { UnitAffinity.Green => "green", UnitAffinity.Blue => "own", UnitAffinity.Red => "enemy", UnitAffinity.Black => "night", _ => "text" } }
                : default,
            ResourceCategory.ItemAscensionResource => new(KalnVisuals.ItemAscensionResourceSprite(id), Enum.TryParse(id, out Rarity own) ? own : Rarity.Common),
            ResourceCategory.machinesOfWarToken => OfAlliance(KalnVisuals.MachinesOfWarGrandAllianceSprite(id), Rarity.Rare, id),
            { } category when category.IsAbilityToken() => OfAlliance(KalnVisuals.AbilityTokenGrandAllianceSprite(id), rarity, id),
            { } category when category.IsHeroAscensionOrb() => OfAlliance(KalnVisuals.HeroAscensionOrbGrandAllianceSprite(id), rarity, id),
            _ => reward.TryGetResourceType(out var type)
                ? LookOf(type, reward.Amount).As(KalnVisuals.LargeResourceSprite(type)) with { Emblem = FactionOf(type, player) is { } faction ? KalnVisuals.FactionSprite(faction) : null } : new(IconArt.Get("item", id), null),
        };
    }

    /// <summary>
    /// The caller picks the sprite, since each category has its own set, and this adds the shield
    /// in the alliance's colour. The alliance is the reward's id.
    /// </summary>
    private static RewardLook OfAlliance(Sprite picture, Rarity? rarity, string alliance) => new(picture, rarity, Sign: "shield", SignColor: KalnVisuals.GrandAllianceColor(alliance));

    /// <summary>Money of an event around a hero has the emblem of the hero's people.</summary>
    private static string? FactionOf(ResourceType type, UserProgression? player) => type switch
    {
        ResourceType.hreCurrency => player?.HeroReleaseEventProgression.GetFactionId(), ResourceType.legendaryEventCurrency => player?.LegendaryEventProgression.GetFactionId(), _ => null,
    };

    /// <summary>Whom an event's shards win now.</summary>
    private static string? HeroOf(string resource, UserProgression? player) => resource switch
    {
        nameof(ResourceType.hreShards) when player?.HeroReleaseEventProgression.GetVisibleLiveEventComponent(out var release) == true => release.unlockableHero.heroId,
        nameof(ResourceType.legendaryEventShards) when player?.LegendaryEventProgression.GetVisibleLiveEventComponent(out var legendary) == true => legendary.unlockableHero.heroId,
        _ => null,
    };

    /// <summary>More of it looks like more.</summary>
    private static RewardLook LookOf(ResourceType type, int amount) => type switch
    {
        ResourceType.gold => RewardKinds.Thing(amount >= 1000 ? "coins.3" : amount >= 100 ? "coins.2" : "coins", Rarity.Legendary),
        ResourceType.globalCoins => RewardKinds.Thing("coin", Rarity.Legendary),
        ResourceType.gems => RewardKinds.Thing(amount >= 100 ? "gems.3" : amount >= 20 ? "gems.2" : "gems", Rarity.Rare),
        ResourceType.raidTicket => RewardKinds.Thing("ticket", Rarity.Common),
        ResourceType.dust => RewardKinds.Thing("dust", Rarity.Epic),
        ResourceType.summoningToken => RewardKinds.Thing("block", Rarity.Epic),
        ResourceType.specialSummoningToken => RewardKinds.Thing("block", Rarity.Legendary),
        ResourceType.hreShards => RewardKinds.Thing("shards", Rarity.Epic),
        ResourceType.legendaryEventShards => RewardKinds.Thing("shards", Rarity.Legendary),
        ResourceType.scorePoints => RewardKinds.Thing("trophy", Rarity.Rare),
        ResourceType.guildXp => RewardKinds.Thing("tag.shield", Rarity.Rare),
        ResourceType.loyaltyPoints => RewardKinds.Thing("tag.heart", Rarity.Rare),
        ResourceType.guildWarToken => RewardKinds.Thing("tag.axe", Rarity.Rare),
        ResourceType.unitResetToken => RewardKinds.Thing("tag.return", Rarity.Rare),
        ResourceType.machinesOfWarAmmo => RewardKinds.Thing("ammunition", Rarity.Common),
        ResourceType.guildCredits => RewardKinds.Thing("coin.shield", Rarity.Rare),
        ResourceType.guildWarCurrency => RewardKinds.Thing("coin.axe", Rarity.Rare),
        // All others are money of an event or a shop, and show what they are named after.
        _ => RewardKinds.Thing($"coin.{MintOf(type)}", Rarity.Epic),
    };

    /// <summary>
    /// Gives the ending of the coin picture's name for types that LookOf does not list itself. For
    /// example, legendaryEventCurrency becomes "coin.crown", while hreCurrency is listed in neither
    /// place and becomes "coin.star", as a newly added type would.
    /// </summary>
    private static string MintOf(ResourceType type) => type switch
    {
        ResourceType.legendaryEventCurrency => "crown", ResourceType.loyaltyCurrency => "heart", ResourceType.elderShopCurrency => "book",
        ResourceType.seasonalEventCurrency1yAnniversary => "cake", ResourceType.seasonalEventCurrency2yAnniversary => "trophy", ResourceType.seasonalEventCurrencyFebruary2025 => "rose",
        ResourceType.seasonalEventCurrencyHalloween2024 => "lantern", ResourceType.seasonalEventCurrencyHolidays2023 => "frost", ResourceType.seasonalEventCurrencyHolidays2024 => "snow",
        ResourceType.seasonalEventCurrencyMay2025 => "blossom", ResourceType.seasonalEventCurrencySpring2024 => "seed", ResourceType.seasonalEventCurrencySpring2025 => "clover",
        ResourceType.seasonalEventCurrencyThanksgiving2024 => "harvest", ResourceType.seasonalEventCurrencyVQ2 => "banner", _ => "star",
    };

    /// <summary>Who needs it now, and how much one can have.</summary>
    public static void Explain(Reward reward, UserProgression player, DynamicTooltipDefinition rows)
    {
        // Only these two kinds list the heroes who need them. The limit further down is checked
        // separately and may appear for other resources.
        if (reward.IsAbilityToken() || reward.IsHeroAscensionOrb())
        {
            // HeroesFor reads the category without a null check and throws if there is none, so it
            // must only be asked about resource rewards.
            var heroes = HeroesFor(reward, player);
            // With nobody in need, the separator and heading are left out too, so that no title
            // stands above an empty grid.
            if (heroes.Count > 0) rows.AddSeparator().AddInfo(Pieces.TermOf(KalnLocalization.Tooltips.CurrentlyNeededBy)).Add(new DynamicTooltipUnitGrid(heroes));
        }
        // The text is named after one kind of ammunition but serves every global resource that has
        // a limit. Without a limit CapOf gives null and no row is added.
        if (CapOf(reward, player) is { } cap) rows.AddSeparator().AddDescription(text => KalnLocalization.Tooltips.ResourceBar_MachinesOfWarAmmo_MaxInfo(text, cap));
    }

    /// <summary>Who would use it at once.</summary>
    public static List<IUnitModel> HeroesFor(Reward reward, UserProgression player) => player.UnitProgression.GetUnitsWhichNeedResource(reward.ResourceCategory!.Value, reward.Id!, true);

    /// <summary>None for what one can have without end.</summary>
    public static int? CapOf(Reward reward, UserProgression player) =>
        reward.IsResourceReward(ResourceCategory.Global) && player.resourceProgression.TryGetGlobalResourceCap(reward.Id!, out var cap) ? cap : null;

    /// <summary>Whatever more comes is lost.</summary>
    public static bool IsFull(Reward reward, UserProgression player) => reward.GetCurrentlyOwnedAmount(player) >= CapOf(reward, player);

    /// <summary>What the player has, and what the next step of the hero takes.</summary>
    private static Words ShardsText(string unitId, UserProgression? player)
    {
        // Without a player there is neither an owned amount nor a next step, so only the general
        // description with the hero's name is left.
        if (player == null) return new("Resources/Shards_Description", ("UNIT", Hero(unitId)));
        var owned = player.resourceProgression.GetResourceAmount(ResourceCategory.Shards, unitId);
        // When NeededShards gives null, no further step takes shards and only the owned amount is
        // told. Otherwise the flag chooses between unlocking and promotion. REQUIRED is the whole
        // cost and not the remainder: with 30 owned and a step of 100, the text receives 30 and
        // 100.
        return NeededShards(unitId, player) is not var (amount, toUnlock) ? new("UI/ConfirmPurchasePopup_YouOwnAmount", ("OWNED_AMOUNT", owned))
            : new(
                toUnlock ? "UI/ShopScreen_ConfirmationPopup_ShardsForUnlock_Description" : "UI/ShopScreen_ConfirmationPopup_ShardsForPromotion_Description",
                ("UNIT_NAME", Hero(unitId)), ("OWNED", owned), ("REQUIRED", amount));
    }

    /// <summary>How many shards the hero's next step takes, and whether that wins the hero.</summary>
    public static (int Amount, bool ToUnlock)? NeededShards(string unitId, UserProgression player)
    {
        var units = player.UnitProgression;
        // Whoever was won as a whole joins a little later, and the shards beside him are for his next star.
        var isWon = units.GetUnitUnlockCosts(unitId) != null && player.resourceProgression.GetResourceAmount(ResourceCategory.PendingHeroUnlocks, unitId) > 0;
        // There can be several lists of unlock costs, and the last one that asks for this hero's
        // shards counts: lists with 40, 60 and no shards give 60. If none asks for them, the
        // search goes on with the promotion costs below.
        if (!isWon && units.GetUnitUnlockCosts(unitId)?.Select(Needed).LastOrDefault(it => it != null) is { } toUnlock) return (toUnlock, true);
        // For a hero who is won but has not joined yet, the step is named explicitly as the one
        // after the current progression level, so level 3 asks for the costs of 4. In other cases
        // the progression finds the step itself.
        var costs = isWon ? units.GetUnitProgressionChangeCostsOrNull(unitId, units.GetProgressionLevel(unitId) + 1) : units.GetUnitProgressionChangeCostsOrNull(unitId);
        // Missing costs are treated like an empty list, so both a hero without a further step and
        // a step that takes none of his shards end in null.
        return Needed(costs ?? []) is { } next ? (next, false) : null;

        // The cast to a nullable number makes a missing entry null instead of 0, which the callers
        // above would take for a real cost. Entries are not added up; the first one for this
        // hero's shards counts.
        int? Needed(List<ResourceAmount> costs) => costs.Where(cost => cost.Category == ResourceCategory.Shards && cost.Id == unitId).Select(cost => (int?)cost.Amount).FirstOrDefault();
    }

    private static string Hero(string unitId) => KalnLocalization.Units.UnitShortNameTerm(unitId);
    /// <summary>
    /// Null without a player, which leaves the tile without a rarity. It is the hero's base rarity,
    /// so his later progress does not change the look of his shards.
    /// </summary>
    private static Rarity? RarityOfHero(string unitId, UserProgression? player) => player?.UnitProgression.GetBaseRarity(unitId).ToRarity();
}
