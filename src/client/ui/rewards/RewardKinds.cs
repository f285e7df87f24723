using Art;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>A term and what stands in it.</summary>
internal readonly record struct Words(string Term, params (string Name, object? Value)[] Parameters)
{
    public static readonly Words None = new("");

    public void On(Localize label) => label.Show(Term, Parameters);
    public void On(TextLabel label) => label.Say(Term, Parameters);

    /// <summary>In the language of now, for texts that are put together.</summary>
    public string Text => HudTexts.Get(Term, [.. (Parameters ?? []).Select(it => (it.Name, it.Value is string term && Terms.TryGet(term, out var text) ? text : $"{it.Value}"))]);
}

/// <summary>What a tile shows of a reward: its picture, and the rarity in whose colours it stands.</summary>
/// <param name="Rarity">None has a plain ground.</param>
/// <param name="Sign">Tells what of somebody it is, where the picture is a face, or whom it is for.</param>
/// <param name="IsFace">The picture fills the tile.</param>
/// <param name="SignColor">None is that of the rarity.</param>
/// <param name="Each">How much comes each time, where a reward counts how often it is drawn.</param>
internal readonly record struct RewardLook(Sprite? Picture, Rarity? Rarity, string Sign = "", Color? Color = null, bool IsFace = false, string? SignColor = null, int Each = 1)
{
    /// <summary>In place of a thing.</summary>
    public Sprite? Emblem { private get; init; }

    /// <summary>Luck decides how rare it is.</summary>
    public bool IsOpen { get; init; }

    /// <param name="own">What the catalogue has in place of what is drawn.</param>
    public RewardLook As(Sprite? own) => own == null ? this : this with { Picture = own, Color = null };

    /// <summary>A chest has no look of a reward at all.</summary>
    public Sprite? SignPicture => Emblem ?? (string.IsNullOrEmpty(Sign) ? null : ThingArt.Get(Sign, SignColor ?? $"{Rarity ?? KalnBattle.Rarity.Rare}".ToLowerInvariant(), 128));
}

/// <summary>How each kind of reward is named, explained and drawn. A new kind needs a row here, and one in <see cref="LootCalculator"/> and <see cref="LootProgression"/>.</summary>
internal static class RewardKinds
{
    /// <param name="Text">What it is good for.</param>
    /// <param name="Look">The player's state tells rarities; without it they follow from the name.</param>
    internal sealed record Kind(Func<Reward, UserProgression?, Words> Title, Func<Reward, UserProgression?, Words> Text, Func<Reward, UserProgression?, RewardLook> Look)
    {
        /// <summary>More rows for its tooltip.</summary>
        public Action<Reward, UserProgression, DynamicTooltipDefinition>? More { get; init; }

        /// <summary>Its amount says nothing.</summary>
        public bool IsSingle { get; init; }

        /// <summary>No picture can tell it from other points.</summary>
        public bool IsNamedOnTile { get; init; }
    }

    /// <summary>The player chooses one of several.</summary>
    public const string Draft = "UI/DraftReward_Tooltip_Title";

    /// <summary>None of them is ever shown.</summary>
    private static readonly Kind _hidden = new((_, _) => Words.None, (_, _) => Words.None, (_, _) => new(ThingArt.Get("block", "common"), null));

    private static readonly Kind _pass = new(
        (it, _) => new(it.Type switch
        {
            RewardType.BattlePassExtraPremium => "Loot/BattlePassExtraPremiumReward",
            RewardType.BattlePassPremiumStarter => "UI/BattlePassStarter_Button_Title",
            _ => "Loot/BattlePassPremiumReward",
        }), (_, _) => new("Loot/BattlePassReward_Description"),
        (it, _) => Thing("scroll", it.Type == RewardType.BattlePassExtraPremium ? Rarity.Legendary : Rarity.Epic)) { IsSingle = true };

    public static readonly IReadOnlyDictionary<RewardType, Kind> All = new Dictionary<RewardType, Kind>
    {
        [RewardType.Resource] = new(ResourceRewards.Title, ResourceRewards.Text, ResourceRewards.Look) { More = ResourceRewards.Explain },
        [RewardType.Upgrade] = new(
            (it, _) => new(KalnLocalization.Upgrades.UpgradeNameTerm(it.Id!)), (it, player) => HowRare("Upgrades/ColouredRarityName_WithUpgrade", it, player),
            (it, player) => Thing(ThingOf(it.Id), it.GetRarity(player)))
        {
            // By how much depends on the hero.
            More = (it, player, rows) => rows.AddSeparator().AddDescription(text => WearerOf(it, player).On(text))
                .AddSeparator().Add(new DynamicTooltipUpgradeStat(player.UpgradeProgression.GetItemStat(it.Id!))),
        },
        [RewardType.Item] = new(
            (it, _) => new(KalnLocalization.Items.ItemNameTerm(new(it.Id!))), (it, player) => player == null ? HowRare("Items/ColouredRarityName", it, player)
                : HowRare("Items/ColouredRarityName_WithItemType", it, player, ("ITEM_TYPE", KalnLocalization.Items.ItemTypeTerm(player.itemProgression.ItemTypeOfItem(new(it.Id!))))),
            (it, player) => Thing(ThingOf(it.Id), it.GetRarity(player))),
        [RewardType.XpBook] = new(
            (it, _) => new(KalnLocalization.Consumables.ConsumableNameTerm(it.Id!)), (it, player) => HowRare("Consumables/ColouredRarityName", it, player),
            (it, player) => Thing("book", it.GetRarity(player)).As(KalnVisuals.ConsumableSprite(it.Id)))
        {
            More = (it, player, rows) => rows.AddSeparator().AddInfo(
                info => KalnLocalization.Ui.HeroDetailsScreen_XpGainedFromBook(info, player.consumablesProgression.GetXpIncreaseFromBook(it.Id!))),
        },
        [RewardType.DropTable] = new(
            (it, player) => new(KalnLocalization.Loot.DropTableNameTerm(it.Id!, player, it.Amount)),
            (it, player) => player?.LootProgression.GetDropTableType(it.Id!) == DropTableType.Draft ? new(Draft) : OneOf(it.Id!, player),
            Drawn),
        [RewardType.Stamina] = new(
            (it, _) => new(KalnLocalization.Resources.StaminaTitleTerm(it.Id ?? "")),
            (it, player) => new(KalnLocalization.Resources.StaminaDescriptionTerm(it.Id ?? ""), ("AMOUNT", 1), ("EVENT_HERO", HeroOfEvent(player))),
            (it, _) => new(KalnVisuals.StaminaSprite(it.Id), Rarity.Uncommon)),
        [RewardType.Hero] = new(
            (it, _) => new(KalnLocalization.Units.UnitShortNameTerm(it.Id!)), (it, _) => new(KalnLocalization.Units.UnitDescriptionTerm(it.Id!)),
            (it, player) => new(RewardWidget.PictureOf(it.Id!), it.GetRarity(player), IsFace: true)) { IsSingle = true },
        [RewardType.Subscription] = _hidden,
        [RewardType.Xp] = new(
            (it, _) => new(KalnLocalization.Resources.XpTitleTerm(it.Id!)), (it, _) => new(KalnLocalization.Resources.XpDescriptionTerm(it.Id!)),
            (it, player) => it.IsSeasonalEventXp() ? new(KalnVisuals.SeasonalEventPointsIcon(SeasonOf(it, player)), Rarity.Epic)
                : Thing("badge", it.IsBattlePassXp() ? Rarity.Legendary : it.IsWavesXp() ? Rarity.Uncommon : Rarity.Rare).As(KalnVisuals.Configuration?.XpSprite))
        {
            IsNamedOnTile = true,
        },
        [RewardType.BattlePassPremium] = _pass,
        [RewardType.BattlePassPremiumStarter] = _pass,
        [RewardType.BattlePassExtraPremium] = _pass,
        [RewardType.Avatar] = new(AvatarTitle, (_, _) => new("Avatars/Picture_Description"),
            (it, player) => new(UnitOfAvatar(it, player) is { Length: > 0 } unit ? RewardWidget.PictureOf(unit) : Engine.Views.Theme.Icon("people"), null, "badge")) { IsSingle = true },
        [RewardType.AvatarFrame] = new(
            (it, _) => new(PlayerAvatarWidget.AvatarFrameNameTerm(it.Id!)), (it, _) => new(PlayerAvatarWidget.AvatarFrameToolTipDescriptionTerm(it.Id!)), (_, _) => Thing("badge", Rarity.Epic)) { IsSingle = true },
        [RewardType.Unknown] = new(
            (it, _) => IsEventBonus(it) ? new("UI/MoW_Event_EcBonus_Title") : Words.None,
            (it, _) => it.Id switch
            {
                HeroReleaseEventProgression.EC_BONUS_REWARD_ID => new("UI/HeroRelease_EcBonus_Text"),
                LegendaryEventProgression.EC_BONUS_REWARD_ID or SeasonalEventProgression.SEASONAL_EC_BONUS_REWARD_ID => new("UI/LiveEvent_EcBonus_Text"),
                CampaignEventProgression.EC_BONUS_REWARD_ID => new("CampaignEvents/Ce_EcBonus_Text"),
                _ => IsEventBonus(it) ? new("UI/MoW_Event_EcBonus_Text") : Words.None,
            },
            (it, player) => IsEventBonus(it) ? Thing("kit", Rarity.Uncommon) : _hidden.Look(it, player)),
        [RewardType.QuestXp] = _hidden,
        [RewardType.WavesXp] = _hidden,
        [RewardType.Quest] = _hidden,
        [RewardType.LiveEventFeature] = _hidden,
        [RewardType.SharedInGuild] = _hidden,
        [RewardType.SeasonalPremium] = new((_, _) => new("Loot/SeasonalPremiumReward"), (_, _) => new("Loot/SeasonalPremiumReward_Description"), (_, _) => Thing("scroll", Rarity.Epic)) { IsSingle = true },
        [RewardType.SharedInSocial] = _hidden,
        [RewardType.PlayerProfileTheme] = new(ProfileTitle, (_, _) => new("PlayerProfile/theme_reward_description"), Decoration) { IsSingle = true },
        [RewardType.PlayerProfileOrnament] = new(ProfileTitle, (_, _) => new("PlayerProfile/ornament_reward_description"), Decoration) { IsSingle = true },
        [RewardType.SurvivalBoost] = new((_, _) => new("Loot/survivalBoost_Stats"), SurvivalBoost, (it, _) => Thing("orb", Rarity.Uncommon).As(KalnVisuals.SurvivalBoostIcon(it.Id))),
        [RewardType.TieredRewardPoints] = new(
            (it, player) => new(KalnLocalization.Resources.TieredRewardPointsTermByAmount(ThemeOf(it, player), it.Amount)),
            (it, player) => new($"Resources/TieredRewardPoints_{ThemeOf(it, player)}_Description"), (it, player) => Thing(ThemeOf(it, player) == "hunt" ? "antlers" : "trophy", Rarity.Rare)) { IsNamedOnTile = true },
    };

    private static Words WearerOf(Reward upgrade, UserProgression player)
    {
        if (HeroStep.FindWearer(player, upgrade.Id!) is not ({ } unit, var isReady)) return new("UI/RewardTooltip_Upgrade");
        // The first battles follow each other, with no way to the heroes between them.
        var (campaign, name) = (player.campaignProgressions.GetFunnelCampaign(), KalnLocalization.Units.UnitShortNameTerm(unit.Id));
        var lessons = campaign.AMOUNT_OF_TUTORIAL_LEVELS;
        return isReady && lessons > 0 && !campaign.HasWonLocation(lessons - 1) ? new("UI/RewardTooltip_Upgrade_AfterBattle", ("HERO", name), ("BATTLE", lessons))
            : new($"UI/RewardTooltip_Upgrade_{(isReady ? "Now" : "Later")}", ("HERO", name));
    }

    private static bool IsEventBonus(Reward reward) => reward.Id?.EndsWith(LootCalculator.EVENT_BONUS, StringComparison.Ordinal) == true;

    /// <summary>Their pictures are painted by the time when they are revealed.</summary>
    public static void Order(IEnumerable<Reward?> rewards, UserProgression? player)
    {
        foreach (var reward in rewards)
            if (reward != null) Of(reward).Look(reward, player);
    }

    public static Kind Of(Reward reward) => All.GetValueOrDefault(reward.Type) ?? _hidden;

    internal static RewardLook Thing(string thing, Rarity? rarity) => new(ThingArt.Get(thing, $"{rarity ?? Rarity.Common}".ToLowerInvariant()), rarity);

    /// <summary>What is put on a hero looks like its name says, and what is new at least like what it does.</summary>
    internal static string ThingOf(string? id)
    {
        return ThingArt.GearOf(id ?? "") ?? (Has("Dmg") || Has("Crit") ? "blade" : Has("Hp") || Has("Guard") ? "armour" : Has("Boost") ? "ring" : Has("Arm") || Has("Block") ? "shield" : "charm");

        bool Has(string word) => id?.Contains(word, StringComparison.Ordinal) == true;
    }

    /// <summary>What is drawn from a table is not known yet, but mostly of what kind it is.</summary>
    private static string DrawnFrom(string table)
    {
        return Has("orb") ? "orb" : Has("token") ? "token" : Has("book") ? "book" : Has("shards") ? "shards" : Has("upg") || Has("item") ? "kit" : Has("portal") || Has("hero") ? "block" : "chest";

        bool Has(string word) => table.Contains(word, StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>Names what may come, unless it is too much to tell.</summary>
    private static Words OneOf(string table, UserProgression? player)
    {
        const int Most = 9;
        List<string> names = [.. Possible(table, player).IterateOverRewards().OfType<Reward>().Select(reward => KalnLocalization.Ui.DropChanceRewardTitleTranslation(reward, reward.Amount, player)).Where(name => name.Length > 0).Distinct()];
        return names.Count is > 1 and <= Most ? new("UI/RewardTooltip_OneOf", ("REWARDS", string.Join(", ", names))) : Words.None;
    }

    private static List<PossibleReward> Possible(string table, UserProgression? player) => player?.DropChanceCalculator.GetPossibleRewards(table, LootSource.Chest) ?? [];

    /// <summary>A picture promises nothing that may not come: the colours of a rarity are for what can have no other.</summary>
    private static RewardLook Drawn(Reward table, UserProgression? player)
    {
        var possible = Possible(table.Id!, player);
        List<Rarity> rarities = [.. possible.Select(RarityOf).Distinct()];
        var look = Thing(player?.LootProgression.GetDropTableIcon(table.Id!) is { Length: > 0 } icon ? icon : DrawnFrom(table.Id!), rarities is [var only] ? only : null) with { IsOpen = rarities.Count > 1 };
        return possible is [{ MinAmount: > 1 and var each }, ..] && possible.TrueForAll(it => it.MinAmount == each && it.MaxAmount == each) ? look with { Each = each } : look;

        // Forge tokens are the only ones whose colour follows from their id alone.
        Rarity RarityOf(PossibleReward possible) =>
            (possible.Reward is { ResourceCategory: ResourceCategory.ItemAscensionResource } token ? Of(token).Look(token, player).Rarity : possible.Reward?.GetRarity(player)) ?? Rarity.Common;
    }

    internal static string RarityTerm(Reward reward, UserProgression? player) => KalnLocalization.Ui.ColouredRarityNameTerm(reward.GetRarity(player) ?? Rarity.Common);
    internal static Words HowRare(string term, Reward reward, UserProgression? player, params ReadOnlySpan<(string Name, object? Value)> more) =>
        new(term, [("RARITY", RarityTerm(reward, player)), ("RARITY_STYLE", $"Rarity_{reward.GetRarity(player) ?? Rarity.Common}"), .. more]);
    private static string ThemeOf(Reward reward, UserProgression? player) => player?.TieredRewardLiveEventModulesHandler.GetTheme(new(reward.Id)) ?? reward.Id!;
    private static string UnitOfAvatar(Reward reward, UserProgression? player) => player?.playerProgression.GetAvatarConfig(reward.Id!)?.value ?? "";
    private static string HeroOfEvent(UserProgression? player) => player?.LinearHeroEventProgression.GetHeroId() is { Length: > 0 } hero ? KalnLocalization.Units.UnitShortNameTerm(hero) : "";

    /// <summary>A letter names the season that its points are of; all others are of the one that runs.</summary>
    private static string? SeasonOf(Reward points, UserProgression? player) =>
        points.LiveEventId?.GetStringValue() is { } named && SeasonLook.Of(named) != null ? named : player?.SeasonalEventProgression.GetEventTheme();

    private static Words SurvivalBoost(Reward reward, UserProgression? player)
    {
        if (player == null || (reward.LiveEventId ?? player.SeasonalEventProgression.GetLiveEventId()) is not { } season) return Words.None;
        var config = player.LiveEventsSurvivalModuleProgression.GetBoostConfig(season);
        // The event may be gone.
        return config.Stats.Count == 0 ? Words.None : new("UI/SurvivalBoost_Stat_Reward_Description", ("AMOUNT", config.PctStepIncrease), ("STATS", KalnLocalization.Survival.Names(config.Stats)));
    }

    private static Words AvatarTitle(Reward reward, UserProgression? player)
    {
        var unit = UnitOfAvatar(reward, player);
        var title = KalnLocalization.Ui.AvatarNameTerm(reward.Id!, unit);
        // Some pictures show nobody.
        return unit.Length > 0 ? new(title, ("UNIT_NAME", KalnLocalization.Units.UnitShortNameTerm(unit))) : new(title);
    }

    /// <summary>As it is chosen in the profile.</summary>
    private static RewardLook Decoration(Reward reward, UserProgression? player)
    {
        var isTheme = reward.Type == RewardType.PlayerProfileTheme;
        var theme = isTheme ? player?.playerProgression.GetPlayerProfileAssetConfig(PlayerProfileAssetType.Theme, reward.Id!) : null;
        var sign = isTheme ? ProfileLooks.Sign(theme) : ProfileLooks.Banner(reward.Id!) is { } banner ? Engine.Views.Theme.Icon(banner.Sign) : null;
        if (sign == null) return Thing(isTheme ? "shield" : "charm", Rarity.Epic);
        // Halls of campaigns have one sign, and their light tells them apart. Seasons have theirs, too.
        return new(sign, Rarity.Epic, Color: theme != null && theme.extraData?.factionId == null ? ProfileLooks.Hall(theme).Shine : null);
    }

    private static Words ProfileTitle(Reward reward, UserProgression? player)
    {
        var type = reward.Type == RewardType.PlayerProfileTheme ? PlayerProfileAssetType.Theme : PlayerProfileAssetType.Ornament;
        var asset = player?.playerProgression.GetPlayerProfileAssetConfig(type, reward.Id!);
        return new(asset?.locaName ?? "", KalnLocalization.Ui.Parameters(asset));
    }
}
