using Art;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>A term with its parameters.</summary>
internal readonly record struct Words(string Term, params (string Name, object? Value)[] Parameters)
{
    public static readonly Words None = new("");

    public void On(Localize label) => label.Show(Term, Parameters);
    public void On(TextLabel label) => label.Say(Term, Parameters);

    /// <summary>The translated text, for texts that code puts together.</summary>
    public string Text => HudTexts.Get(Term, [.. (Parameters ?? []).Select(it => (it.Name, it.Value is string term && Terms.TryGet(term, out var text) ? text : $"{it.Value}"))]);
}

/// <summary>The look of a reward's tile: its picture, and the rarity that decides the colours.</summary>
/// <param name="Rarity">The rarity; null for a plain background.</param>
/// <param name="Sign">The name of a small icon, which tells what belongs to the pictured unit, or for whom the reward is.</param>
/// <param name="IsFace">Whether the picture is a face, which fills the tile.</param>
/// <param name="SignColor">The colour of the icon; null for that of the rarity.</param>
/// <param name="Each">The amount of each draw, when the reward's amount is the number of draws.</param>
internal readonly record struct RewardLook(Sprite? Picture, Rarity? Rarity, string Sign = "", Color? Color = null, bool IsFace = false, string? SignColor = null, int Each = 1)
{
    /// <summary>An emblem that replaces the icon.</summary>
    public Sprite? Emblem { private get; init; }

    /// <summary>Whether the rarity is decided by chance.</summary>
    public bool IsOpen { get; init; }

    /// <param name="own">The catalogue's picture, which replaces the drawn one; null for none.</param>
    public RewardLook As(Sprite? own) => own == null ? this : this with { Picture = own, Color = null };

    /// <summary>The picture of the small icon; null for none. Also null for a chest, whose look is empty.</summary>
    public Sprite? SignPicture => Emblem ?? (string.IsNullOrEmpty(Sign) ? null : ThingArt.Get(Sign, SignColor ?? $"{Rarity ?? KalnBattle.Rarity.Rare}".ToLowerInvariant(), 128));
}

/// <summary>The names, descriptions and pictures of all kinds of rewards. A new kind needs an entry here, and one in <see cref="LootCalculator"/> and <see cref="LootProgression"/>.</summary>
internal static class RewardKinds
{
    /// <param name="Text">Describes what the reward is good for.</param>
    /// <param name="Look">Gets the look. Without a player the rarity follows from the name.</param>
    internal sealed record Kind(Func<Reward, UserProgression?, Words> Title, Func<Reward, UserProgression?, Words> Text, Func<Reward, UserProgression?, RewardLook> Look)
    {
        /// <summary>Adds further rows to the tooltip.</summary>
        public Action<Reward, UserProgression, DynamicTooltipDefinition>? More { get; init; }

        /// <summary>Whether the amount is not shown, as it is always one.</summary>
        public bool IsSingle { get; init; }

        /// <summary>Whether the tile shows the name, as the picture does not tell which points they are.</summary>
        public bool IsNamedOnTile { get; init; }
    }

    /// <summary>The term that tells that the player can choose one of several rewards.</summary>
    public const string Draft = "UI/DraftReward_Tooltip_Title";

    /// <summary>The kind of rewards that are never shown.</summary>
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
            // The description names a hero, as the effect depends on who gets the upgrade.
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
        // The first battles follow each other directly, so that the player can't go to the heroes yet.
        var (campaign, name) = (player.campaignProgressions.GetFunnelCampaign(), KalnLocalization.Units.UnitShortNameTerm(unit.Id));
        var lessons = campaign.AMOUNT_OF_TUTORIAL_LEVELS;
        return isReady && lessons > 0 && !campaign.HasWonLocation(lessons - 1) ? new("UI/RewardTooltip_Upgrade_AfterBattle", ("HERO", name), ("BATTLE", lessons))
            : new($"UI/RewardTooltip_Upgrade_{(isReady ? "Now" : "Later")}", ("HERO", name));
    }

    private static bool IsEventBonus(Reward reward) => reward.Id?.EndsWith(LootCalculator.EVENT_BONUS, StringComparison.Ordinal) == true;

    /// <summary>Prepares the pictures of rewards, so that they are ready when the rewards are revealed.</summary>
    public static void Order(IEnumerable<Reward?> rewards, UserProgression? player)
    {
        foreach (var reward in rewards)
            if (reward != null) Of(reward).Look(reward, player);
    }

    public static Kind Of(Reward reward) => All.GetValueOrDefault(reward.Type) ?? _hidden;

    internal static RewardLook Thing(string thing, Rarity? rarity) => new(ThingArt.Get(thing, $"{rarity ?? Rarity.Common}".ToLowerInvariant()), rarity);

    /// <summary>The picture of an item or upgrade by its name, or by the statistic that it raises when the name is not known.</summary>
    internal static string ThingOf(string? id)
    {
        return ThingArt.GearOf(id ?? "") ?? (Has("Dmg") || Has("Crit") ? "blade" : Has("Hp") || Has("Guard") ? "armour" : Has("Boost") ? "ring" : Has("Arm") || Has("Block") ? "shield" : "charm");

        bool Has(string word) => id?.Contains(word, StringComparison.Ordinal) == true;
    }

    /// <summary>The picture for a drop table, by the kind of rewards that its name suggests.</summary>
    private static string DrawnFrom(string table)
    {
        return Has("orb") ? "orb" : Has("token") ? "token" : Has("book") ? "book" : Has("shards") ? "shards" : Has("upg") || Has("item") ? "kit" : Has("portal") || Has("hero") ? "block" : "chest";

        bool Has(string word) => table.Contains(word, StringComparison.OrdinalIgnoreCase);
    }

    /// <summary>Names the possible rewards, unless there are too many.</summary>
    private static Words OneOf(string table, UserProgression? player)
    {
        const int Most = 9;
        List<string> names = [.. Possible(table, player).IterateOverRewards().OfType<Reward>().Select(reward => KalnLocalization.Ui.DropChanceRewardTitleTranslation(reward, reward.Amount, player)).Where(name => name.Length > 0).Distinct()];
        return names.Count is > 1 and <= Most ? new("UI/RewardTooltip_OneOf", ("REWARDS", string.Join(", ", names))) : Words.None;
    }

    private static List<PossibleReward> Possible(string table, UserProgression? player) => player?.DropChanceCalculator.GetPossibleRewards(table, LootSource.Chest) ?? [];

    /// <summary>The look of a drop table. It has the colours of a rarity only when all possible rewards have that rarity.</summary>
    private static RewardLook Drawn(Reward table, UserProgression? player)
    {
        var possible = Possible(table.Id!, player);
        List<Rarity> rarities = [.. possible.Select(RarityOf).Distinct()];
        var look = Thing(player?.LootProgression.GetDropTableIcon(table.Id!) is { Length: > 0 } icon ? icon : DrawnFrom(table.Id!), rarities is [var only] ? only : null) with { IsOpen = rarities.Count > 1 };
        return possible is [{ MinAmount: > 1 and var each }, ..] && possible.TrueForAll(it => it.MinAmount == each && it.MaxAmount == each) ? look with { Each = each } : look;

        // For forge tokens the rarity follows from the id.
        Rarity RarityOf(PossibleReward possible) =>
            (possible.Reward is { ResourceCategory: ResourceCategory.ItemAscensionResource } token ? Of(token).Look(token, player).Rarity : possible.Reward?.GetRarity(player)) ?? Rarity.Common;
    }

    internal static string RarityTerm(Reward reward, UserProgression? player) => KalnLocalization.Ui.ColouredRarityNameTerm(reward.GetRarity(player) ?? Rarity.Common);
    internal static Words HowRare(string term, Reward reward, UserProgression? player, params ReadOnlySpan<(string Name, object? Value)> more) =>
        new(term, [("RARITY", RarityTerm(reward, player)), ("RARITY_STYLE", $"Rarity_{reward.GetRarity(player) ?? Rarity.Common}"), .. more]);
    private static string ThemeOf(Reward reward, UserProgression? player) => player?.TieredRewardLiveEventModulesHandler.GetTheme(new(reward.Id)) ?? reward.Id!;
    private static string UnitOfAvatar(Reward reward, UserProgression? player) => player?.playerProgression.GetAvatarConfig(reward.Id!)?.value ?? "";
    private static string HeroOfEvent(UserProgression? player) => player?.LinearHeroEventProgression.GetHeroId() is { Length: > 0 } hero ? KalnLocalization.Units.UnitShortNameTerm(hero) : "";

    /// <summary>The season of event points. Those in a letter name their season, all others belong to the present one.</summary>
    private static string? SeasonOf(Reward points, UserProgression? player) =>
        points.LiveEventId?.GetStringValue() is { } named && SeasonLook.Of(named) != null ? named : player?.SeasonalEventProgression.GetEventTheme();

    private static Words SurvivalBoost(Reward reward, UserProgression? player)
    {
        if (player == null || (reward.LiveEventId ?? player.SeasonalEventProgression.GetLiveEventId()) is not { } season) return Words.None;
        var config = player.LiveEventsSurvivalModuleProgression.GetBoostConfig(season);
        // The event may be over, so that its boost has no description.
        return config.Stats.Count == 0 ? Words.None : new("UI/SurvivalBoost_Stat_Reward_Description", ("AMOUNT", config.PctStepIncrease), ("STATS", KalnLocalization.Survival.Names(config.Stats)));
    }

    private static Words AvatarTitle(Reward reward, UserProgression? player)
    {
        var unit = UnitOfAvatar(reward, player);
        var title = KalnLocalization.Ui.AvatarNameTerm(reward.Id!, unit);
        // Some pictures show no unit.
        return unit.Length > 0 ? new(title, ("UNIT_NAME", KalnLocalization.Units.UnitShortNameTerm(unit))) : new(title);
    }

    /// <summary>The look of a profile decoration, which is the same as in the profile.</summary>
    private static RewardLook Decoration(Reward reward, UserProgression? player)
    {
        var isTheme = reward.Type == RewardType.PlayerProfileTheme;
        var theme = isTheme ? player?.playerProgression.GetPlayerProfileAssetConfig(PlayerProfileAssetType.Theme, reward.Id!) : null;
        var sign = isTheme ? ProfileLooks.Sign(theme) : ProfileLooks.Banner(reward.Id!) is { } banner ? Engine.Views.Theme.Icon(banner.Sign) : null;
        if (sign == null) return Thing(isTheme ? "shield" : "charm", Rarity.Epic);
        // Halls of campaigns share an icon and differ by their colour. Those of seasons have their own colours, too.
        return new(sign, Rarity.Epic, Color: theme != null && theme.extraData?.factionId == null ? ProfileLooks.Hall(theme).Shine : null);
    }

    private static Words ProfileTitle(Reward reward, UserProgression? player)
    {
        var type = reward.Type == RewardType.PlayerProfileTheme ? PlayerProfileAssetType.Theme : PlayerProfileAssetType.Ornament;
        var asset = player?.playerProgression.GetPlayerProfileAssetConfig(type, reward.Id!);
        return new(asset?.locaName ?? "", KalnLocalization.Ui.Parameters(asset));
    }
}
