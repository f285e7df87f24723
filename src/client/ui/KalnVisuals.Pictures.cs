using Art;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// The pictures of the interface. Those that the catalogue lacks are drawn.
public static partial class KalnVisuals
{
    private const int PortraitPixels = 256, PointerPixels = 32;
    private const string PowerUp = "powup";

    /// <summary>The icons for names by which configurations refer to a page or a part of the game. A page itself has the same icon.</summary>
    private static readonly Dictionary<string, string> _signs = new()
    {
        ["navigation.Guild"] = "guild", ["navigation.GuildQuests"] = "guild", ["navigation.GuildBoss"] = "devil", ["navigation.GuildWarsShop"] = "cart", ["navigation.ElderShop"] = "cart",
        ["navigation.Shop"] = "store", ["navigation.SummoningPortal"] = "magic", ["navigation.LinearHeroEvent"] = "crown", ["navigation.Onslaught"] = "wall", ["navigation.Salvage"] = "chest",
        ["navigation.Arena"] = "trophy", ["navigation.Quest"] = "quest", ["dailyLoginBonus"] = "gift", ["navigation.Forge"] = "hammer", ["navigation.HeroCollection"] = "people", ["navigation.HeroDetails"] = "person",
        ["shop.Chests"] = "chest", ["shop.Gems"] = "gem", ["shop.Gold"] = "coin", ["shop.Stamina"] = "energy", ["shop.Merchant"] = "store", ["shop.SummoningPortal"] = "magic",
        ["shop.SpecialOffer"] = "gift", ["shop.DailyOffers"] = "gift", ["shop.DailyGemOffers"] = "gem", ["shop.HeroReleaseEvent"] = "people",
        ["shop.HreSpecialOffer"] = "gift", ["shop.LheSpecialOffer"] = "gift", ["shop.LegendaryHeroEvent"] = "crown", ["defeatTip.Generic"] = "info", ["BattlePassPremium"] = "medal", ["BattlePassExtraPremium"] = "medal",
    };

    /// <inheritdoc cref="UnitSprite"/>
    /// <remarks>The portrait is drawn for the unit's id where the catalogue has none.</remarks>
    public static Sprite UnitRoundPortraitSprite(string unitId) =>
        GetUnitVisuals(unitId)?.Sprite?.asset as Sprite ?? _configuration?.GenericRoundPortraitSprite ?? UnitArt.Portrait(UnitNamingConventions.GetUnitIdForUniverse(unitId), PortraitPixels);

    /// <summary>Whether the id is that of a power-up, which lies on the board to be picked up.</summary>
    public static bool IsPowerUp(string unitId) => unitId.StartsWith(PowerUp, StringComparison.Ordinal);

    /// <summary>A unit's portrait. Power-ups have no face, but an icon for what they do.</summary>
    public static Sprite TinyRoundUnitSprite(string unitId) =>
        IsPowerUp(unitId) ? TriggeredAbilitySprite("PowerUp_" + unitId[PowerUp.Length..]) : UnitRoundPortraitSprite(unitId);

    /// <summary>The mouse pointer.</summary>
    public static Texture GetCustomCursor() => _configuration?.CustomCursor ?? PointerArt.Get((int)MathF.Round(PointerPixels * Display.Dpi / 96));

    public static Sprite? GeneralUnknownSprite() => _configuration?.UnknownSprite ?? Engine.Views.Theme.Icon("help");

    /// <summary>Logs a name without a picture, for the authors of the content.</summary>
    private static Sprite? Missing(string what)
    {
        Log.Write(LogKind.Warning, $"The sprite {what} doesn't exist.");
        return GeneralUnknownSprite();
    }

    public static Sprite? RarityUpSprite(Rarity rarity) => Find(_configuration?.RarityUpSpriteMap, rarity) ?? Engine.Views.Theme.Icon("up");

    /// <summary>
    /// The picture for a name in a configuration: an icon of the theme or of a place, a thing such as "book/epic", any other drawn picture, such as "portrait:UNIT", or a kind with an id, such as "trait_Flying" or "quest_SlayEnemies" for a task.
    /// </summary>
    /// <returns>The picture; the icon for unknown things when the name is not known, and null when it is empty.</returns>
    public static Sprite? GetSpriteFromId(string? id) => string.IsNullOrEmpty(id) ? null : FindSprite(id) ?? GeneralUnknownSprite();

    /// <summary>The pictures for the names of a list, beginning at an index.</summary>
    public static List<Sprite?> GetSpritesFromString(IEnumerable<string> listOfIds, int firstSpriteIndex) => [.. listOfIds.Skip(firstSpriteIndex).Select(id => GetSpriteFromId(id.Trim()))];

    /// <summary>The picture of a quest.</summary>
    public static Sprite? QuestSprite(string? visualId) => string.IsNullOrEmpty(visualId) ? GeneralUnknownSprite() : QuestSpriteNullable(visualId) ?? Missing(visualId);

    /// <returns>The picture; null when the name is not known.</returns>
    public static Sprite? QuestSpriteNullable(string? visualId) => FindSprite(visualId);

    /// <summary>The same as <see cref="GetSpriteFromId"/>, but null when the name is not known, for callers that have a better substitute.</summary>
    public static Sprite? FindSprite(string? id)
    {
        if (string.IsNullOrEmpty(id)) return null;
        if (GetConfiguredSprite(id) is { } own) return own;
        if (id.Contains(':')) return Recipes.Get<Sprite>("", id);
        var thing = id.Split('/');
        if (ThingArt.Names.Contains(thing[0])) return ThingArt.Get(thing[0], thing.Length > 1 ? thing[1] : "legendary");
        var sign = id.StartsWith("Events.seasonalEvent.", StringComparison.Ordinal) ? "calendar" : _signs.GetValueOrDefault(id, id);
        if (Engine.Views.Theme.HasIcon(sign)) return Engine.Views.Theme.Icon(sign);
        // A campaign and its type, such as "campaign1.Elite".
        if (id.Split('.') is [_, var type] && Enum.GetNames<CampaignType>().Contains(type)) return Engine.Views.Theme.Icon("map");
        return id.Split('_', 2) is not [var kind, { Length: > 0 } name] ? null : kind switch
        {
            "portrait" => UnitRoundPortraitSprite(name),
            "faction" => FactionSprite(name),
            "simple" or "trait" when name.StartsWith("faction_", StringComparison.Ordinal) && name["faction_".Length..] is var people =>
                Own(kind == "simple" ? _configuration?.SimpleFactionIcons : _configuration?.FactionTraitSprites, people) ?? FactionSprite(people),
            "trait" => Enum.TryParse(name, out UnitTrait trait) ? UnitTraitSprite(trait) : null,
            "stat" => ItemStatsSprite(name),
            "quest" => Engine.Views.Theme.Icon(IconArt.SignOf(name)),
            "damage" => Enum.TryParse(name, out DamageProfileType damage) ? IconArt.Get("damage", damage.ToString()) : null,
            _ => null,
        };
    }

    /// <summary>The icon of a modifier that weakens the guild's boss: of a statistic, a guard or an ability.</summary>
    /// <returns>The picture, and whether it is an icon that has no colours of its own.</returns>
    public static (Sprite? Sprite, bool IsSign) GetGuildBossModifierIcon(GuildBossModifierType type, string? target, string? subTarget)
    {
        switch (type)
        {
            case GuildBossModifierType.bossStatDecrease or GuildBossModifierType.bossStatPctDecrease: return (ItemStatsSprite(target), true);
            case GuildBossModifierType.unitStatPctDecrease: return (ItemStatsSprite(subTarget), true);
            case GuildBossModifierType.unitAmountDecrease when subTarget != null: return (UnitRoundPortraitSprite(_unitProgression?.GetVisualUnitId(subTarget) ?? subTarget), false);
            case GuildBossModifierType.unknown or GuildBossModifierType.unitAmountDecrease: break;
            default:
                if (Enum.TryParse(target, out ActiveAbilityType active) && active.ToString() == target) return (ActiveAbilitySprite(active), false);
                if (Enum.TryParse(target, out TriggeredAbilityType triggered) && triggered.ToString() == target) return (TriggeredAbilitySprite(triggered), false);
                break;
        }
        return (Missing($"Missing guild boss modifier icon for type: {type}, target: {target}"), true);
    }

    public static Sprite? ItemStatsSprite(string? statType) => Own(_configuration?.ItemStatSprites, statType) ?? Engine.Views.Theme.Icon(StatChange.LookOf(new(statType ?? "")).Sign);

    /// <summary>The catalogue's own picture for a name; null when it has none.</summary>
    private static Sprite? GetConfiguredSprite(string id) => _configuration is not { } visuals ? null : id switch
    {
        "navigation.Guild" => visuals.GuildSprite,
        "navigation.GuildQuests" => visuals.WhereToFindUtilGuildQuestsSprite,
        "navigation.GuildBoss" => visuals.WhereToFindUtilGuildBossSprite,
        "navigation.GuildWarsShop" => visuals.GuildWarsShopSprite,
        "navigation.ElderShop" => visuals.ElderShopSprite,
        "navigation.Shop" => visuals.WhereToFindUtilShopSprite,
        "navigation.SummoningPortal" => visuals.WhereToFindUtilSummoningPortalSprite,
        "navigation.LinearHeroEvent" => visuals.WhereToFindLinearHeroEventSprite,
        "navigation.Onslaught" => visuals.WhereToFindUtilWavesSprite,
        "navigation.Salvage" => visuals.WhereToFindUtilTreasureBeachSprite,
        "navigation.Arena" => visuals.WhereToFindUtilPvpSprite,
        "navigation.Quest" => visuals.WhereToFindUtilQuestSprite,
        "navigation.Forge" => visuals.WhereToFindForgeSprite,
        "navigation.HeroCollection" => visuals.WhereToFindHeroCollectionSprite,
        "navigation.HeroDetails" => visuals.WhereToFindHeroDetailScreenSprite,
        "defeatTip.Generic" => visuals.DefeatTipGenericSprite,
        "BattlePassPremium" => visuals.BattlePassSprite,
        "BattlePassExtraPremium" => visuals.BattlePassExtraPremiumSprite,
        _ when id.StartsWith("shop.", StringComparison.Ordinal) => Enum.TryParse(id["shop.".Length..], out ShopIcon icon) ? Find(visuals.ShopIconSpriteMap, icon) : null,
        _ when id.StartsWith("misc_", StringComparison.Ordinal) => visuals.MiscSprites.Find(entry => entry.id == id["misc_".Length..])?.sprite,
        _ => visuals.WhereToFindCampaignSprites.Find(entry => $"{entry.CampaignId}.{entry.CampaignType}" == id)?.Sprite,
    };

    /// <summary>The icon of the energy or tokens that the battles of a mode cost.</summary>
    public static Sprite StaminaSprite(string? staminaId) => Own(_configuration?.LargeStaminaSprites, staminaId) ?? ThingArt.Get(staminaId switch
    {
        "campaign" or "stamina" => "energy", "pvp" => "tag.blade", "leg" => "tag.crown", "lhe" => "tag.star", "survival" => "tag.flame", "treasureBeach" => "tag.shell", "waves" => "tag.wave",
        "mow" => "tag.cog", "syncPvp" => "tag.trophy", "guildBoss" => "tag.banner", _ => "tag",
    }, "uncommon");

    /// <summary>The icon of a seasonal event's points. Each season has its own.</summary>
    public static Sprite SeasonalEventPointsIcon(string? theme) => ThingArt.Get(SeasonLook.Of(theme) is { } season ? $"tag.{season.Crest}" : "badge", "epic");

    /// <param name="resourceId">The rarity to which the resource raises an item.</param>
    public static Sprite ItemAscensionResourceSprite(string resourceId) =>
        Own(_configuration?.ItemAscensionResourceSprites, resourceId) ?? ThingArt.Get("anvil", $"{(Enum.TryParse(resourceId, out Rarity rarity) ? rarity : Rarity.Common)}".ToLowerInvariant());

    /// <summary>The colour of an alliance, which tells whose heroes can use a thing: otherwise the same thing for three alliances would look alike.</summary>
    internal static string GrandAllianceColor(string? grandAllianceId) => grandAllianceId switch { "Chaos" => "enemy", "Tharix" => "epic", _ => "own" };

    public static Sprite AbilityTokenGrandAllianceSprite(string? grandAllianceId) => Own(_configuration?.AbilityTokenGrandAllianceIcons, grandAllianceId) ?? ThingArt.Get("token", GrandAllianceColor(grandAllianceId));
    public static Sprite HeroAscensionOrbGrandAllianceSprite(string? grandAllianceId) => Own(_configuration?.HeroAscensionOrbGrandAllianceIcons, grandAllianceId) ?? ThingArt.Get("orb", GrandAllianceColor(grandAllianceId));
    public static Sprite MachinesOfWarGrandAllianceSprite(string? grandAllianceId) => Own(_configuration?.MachinesOfWarGrandAllianceIcons, grandAllianceId) ?? ThingArt.Get("cog", GrandAllianceColor(grandAllianceId));

    private static readonly (string Sign, string Color)[] _ranks =
    [
        ("sword", "muted+40"), ("shield", "goldLow"), ("medal", "goldLow+20"), ("up", "text-20"), ("flag", "text"), ("trophy", "gold"), ("star", "gold"), ("castle", "gold+30"), ("crown", "gold+30"),
    ];

    public static (Sprite? Sprite, Color Color) RankSprite(int rank)
    {
        if (_configuration?.RankSprites.ElementAtOrDefault(rank) is { } own) return (own, Color.White);
        if (rank < 0 || rank >= _ranks.Length) return (Missing($"no rank sprite for rank: \"{rank}\""), Color.White);
        var (sign, color) = _ranks[rank];
        return (Engine.Views.Theme.Icon(sign), Engine.Views.Theme.Color(color));
    }

    /// <summary>The icon of a unit's class, in the colour of its affinity.</summary>
    public static (Sprite? Sprite, Color Color) AffinityClassSprite(UnitAffinity affinity, UnitClass unitClass) =>
        Array.Find(_configuration?.AffinityClassIcons ?? [], it => it.Affinity == affinity && it.UnitClass == unitClass)?.Sprite is { } own ? (own, Color.White)
        : (ClassSprite(unitClass) ?? Engine.Views.Theme.Icon(unitClass switch { UnitClass.WAR => "sword", UnitClass.ROG => "mask", _ => "magic" }), AffinityColor(affinity) ?? Engine.Views.Theme.Color(affinity switch
        {
            UnitAffinity.Green => "green", UnitAffinity.Blue => "own", UnitAffinity.Red => "enemy", UnitAffinity.Black => "muted", _ => "text",
        }));

    /// <summary>The icon of a faction. Factions that are not unlocked yet share a generic one; alliances always have their own.</summary>
    public static Sprite? FactionSprite(string? factionId)
    {
        var id = factionId == null || !Enum.IsDefined(typeof(Alliance), factionId) && _unitProgression?.IsFactionUnlocked(factionId) == false ? "Generic" : factionId;
        return _configuration?.FactionIcons.FirstOrDefault(icon => icon.Id == id)?.Sprite ?? IconArt.Get("faction", id);
    }

    /// <summary>The colours of a faction. One without colours gets a glaring substitute.</summary>
    public static MultiColor FactionColor(string? factionId)
    {
        if (_configuration?._factionColorMap.Exists(entry => entry.Id == factionId) != true && Faction.All.FirstOrDefault(it => it.Id == factionId) is { } faction)
            return new() { Primary = faction.Main, Secondary = faction.Trim, Tertiary = faction.Glow, GradientTint = faction.Main };
        return (_configuration ?? new()).FactionColor(factionId);
    }

    /// <summary>A new material for each speaker who is shown through an intercom.</summary>
    public static Material GetTutorialUnitIntercomMaterial() =>
        new(_configuration?.TutorialUnitIntercomMaterial?.Shader ?? Shader.Find("UI/Intercom") ?? Shader.Define("UI/Intercom", 3000, ("_DistortionMult", 0f)));

    /// <summary>How disturbed the intercom's picture is at a time, from 0 to 1.</summary>
    public static float GetIntercomDistortionEffectAnimationCurve(double time) =>
        _configuration?.IntercomDistortionEffectAnimationCurve?.At((float)time) ?? MathF.Pow(MathF.Max(0, MathF.Sin((float)(time * 2.3 % MathF.Tau)) * MathF.Sin((float)(time * 7.1 % MathF.Tau))), 3);

    /// <inheritdoc cref="NamingConventions.Units.NormalAttackSprite"/>
    public static Sprite NormalAttackSprite(DamageProfileType damageProfileType, bool isMelee = true) =>
        IconArt.Get("active", NamingConventions.Units.NormalAttackIcon(damageProfileType, isMelee));

    /// <summary>The icon of a normal attack. Without a weapon, the icon for an attack without a type of damage.</summary>
    public static Sprite NormalAttackSprite(WeaponProfile? weaponProfile) => weaponProfile == null ? NormalAttackSprite(DamageProfileType.None) : NormalAttackSprite(weaponProfile.DamageProfileType, weaponProfile.IsMelee);

    /// <summary>The icon of an active ability. Variants of an ability share it.</summary>
    public static Sprite ActiveAbilitySprite(ActiveAbilityType activeAbilityType) => IconArt.Get("active", $"{StaticBattleRules.ActiveAbility.GetAbilityTypeForIcon(activeAbilityType)}");

    /// <inheritdoc cref="ActiveAbilitySprite(ActiveAbilityType)"/>
    public static Sprite TriggeredAbilitySprite(TriggeredAbilityType triggeredAbilityType) =>
        IconArt.Get("passive", $"{StaticAbilityVisualRules.CorrectAbilityIdForVisualsAndIcon(triggeredAbilityType)}");

    public static Sprite ActiveAbilitySprite(string name) => Enum.TryParse(name, out ActiveAbilityType type) ? ActiveAbilitySprite(type) : IconArt.Get("active", name);
    public static Sprite TriggeredAbilitySprite(string name) => Enum.TryParse(name, out TriggeredAbilityType type) ? TriggeredAbilitySprite(type) : IconArt.Get("passive", name);
    public static Sprite UnknownActiveAbilitySprite() => _configuration?.UnknownAbilitySprite ?? ActiveAbilitySprite(ActiveAbilityType.None);
    public static Sprite UnknownTriggeredAbilitySprite() => UnknownActiveAbilitySprite();

    /// <summary>The icon of an ability by its name, for callers that don't know whether it is an active or a triggered one.</summary>
    public static Sprite AbilitySprite(string name) => Enum.TryParse(name, out ActiveAbilityType active) ? ActiveAbilitySprite(active)
        : Enum.TryParse(name, out TriggeredAbilityType triggered) ? TriggeredAbilitySprite(triggered) : UnknownActiveAbilitySprite();

    public static Sprite AbilitySprite(string name, bool isActive) => isActive ? ActiveAbilitySprite(name) : TriggeredAbilitySprite(name);

    /// <summary>The icon of an ability. An attack has that of its weapon, where the weapon is known.</summary>
    public static Sprite AbilitySprite(IUnitAbility ability) => ability.IsRegularAttack ? IconArt.Get("active", "Sword") : AbilitySprite(ability.Id, ability.IsActiveAbility);

    public static Color MachinesOfWarSelectionHighlightColor() =>
        _configuration?.MachinesOfWarSelectionHighlightColor is { A: > 0 } color ? color : Engine.Views.Theme.Color("cyan");

    /// <summary>The mark on objectives of a game mode that are fulfilled.</summary>
    public static Sprite? GetGameModeSpecialObjectiveMarker(GameMode? gameMode) =>
        gameMode is { } mode && Find(_configuration?.SpecialObjectiveGameModeSpriteMap, mode) is { } marker ? marker : Engine.Views.Theme.Icon("check");

    /// <summary>The picture for the target of an objective. Null when the target is not known.</summary>
    public static Sprite? LheBattleObjectiveSprite(BattleObjective objective)
    {
        var target = objective.ObjectiveTarget;
        return objective.ObjectiveType switch
        {
            BattleObjectiveType.NoDamageTakenByAnyHero => _configuration?.LheBattleObjectiveNoDamageTakenByAnyHeroSprite ?? Engine.Views.Theme.Icon("heart"),
            BattleObjectiveType.Trait or BattleObjectiveType.NotTrait =>
                Enum.TryParse(target, out UnitTrait trait) && trait.ToString() == target ? UnitTraitSprite(trait) : null,
            BattleObjectiveType.Faction or BattleObjectiveType.NotFaction => FactionSprite(target),
            BattleObjectiveType.DamageType or BattleObjectiveType.NotDamageType =>
                Enum.TryParse(target, out DamageProfileType damage) && damage.ToString() == target ? IconArt.Get("damage", target) : null,
            BattleObjectiveType.MinHits or BattleObjectiveType.MaxHits => _configuration?.LheBattleObjectiveHitsSprite ?? Engine.Views.Theme.Icon("sword"),
            BattleObjectiveType.HasRangedAttack or BattleObjectiveType.HasNoRangedAttack => _configuration?.LheBattleObjectiveRangedSprite ?? Engine.Views.Theme.Icon("aim"),
            BattleObjectiveType.UseNoSummons => _configuration?.LheBattleObjectiveSummonsSprite ?? Engine.Views.Theme.Icon("cube"),
            BattleObjectiveType.DoNoHealOrRepair => _configuration?.LheBattleObjectiveHealRepairSprite ?? Engine.Views.Theme.Icon("wrench"),
            BattleObjectiveType.Acing => _configuration?.LheBattleObjectiveAcingSprite ?? Engine.Views.Theme.Icon("trophy"),
            _ => AssertAndReturn($"{objective.ObjectiveType}", GeneralUnknownSprite()),
        };
    }

    /// <summary>The ids of all frames for players' pictures, in their order.</summary>
    public static List<string> GetAllFrameIds() => _configuration?.PlayerAvatarFrames is { Length: > 0 } frames ? [.. frames.Select(frame => frame.Id)] : [.. PlayerAvatarFrameView.Ids];

    /// <summary>The frame around a player's picture.</summary>
    public static PlayerAvatarFrame GetFrame(string? frameId)
    {
        if (_configuration?.PlayerAvatarFrames is { Length: > 0 } frames && (Array.Find(frames, frame => frame.Id == frameId) ?? frames[0]).SceneObject?.Get<PlayerAvatarFrame>() is { } known) return known;
        return PlayerAvatarFrameView.Template(frameId ?? "");
    }

    /// <summary>What draws a player's picture: plainly, or for premium ones with a glow.</summary>
    public static APlayerAvatarEffect PlayerAvatarEffect(string? effectId)
    {
        var known = string.IsNullOrEmpty(effectId) ? null : _configuration?.AvatarEffects.FirstOrDefault(effect => effect.Id == effectId)?.AvatarEffect;
        if ((known ?? _configuration?.DefaultAvatarEffect)?.Get<APlayerAvatarEffect>() is { } effect) return effect;
        return Engine.BuiltIn.Load<APlayerAvatarEffect>(effectId == AvatarConfigDto.PREMIUM_EFFECT ? AvatarViews.Premium : AvatarViews.Plain)!;
    }

    public static AvatarColorPreset PlayerAvatarColorPreset(string? colorPresetId)
    {
        if (_configuration?.AvatarColorPresets.FirstOrDefault(preset => string.Equals(preset.Id, colorPresetId, StringComparison.OrdinalIgnoreCase))?.AvatarColorPreset is { } known) return known;
        if (Faction.All.FirstOrDefault(it => it.Id == colorPresetId) is { } faction) return new() { PremiumGlow = faction.Glow };
        return _configuration?.DefaultAvatarColorPreset is { PremiumGlow.A: > 0 } usual ? usual : new() { PremiumGlow = Engine.Views.Theme.Color("gold") };
    }
}
