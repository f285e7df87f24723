/*
 * Turns the current data of a unit into the texts behind the unit info bar: tooltip definitions,
 * plain strings, and small values such as a rank or a total block chance. Most methods collect
 * finished lines in a list through the private Add helpers and pass it to Tell, while the methods
 * for single stats go through Stat and AddChanges. Effects reach the player by two paths,
 * TellEffects for a group of effect ids and ViewEffect for an icon that sums up several effects,
 * and both use the same helpers. Nothing is kept between calls. Many rows hold callbacks that read
 * captured values when they run, so captured variables must not change afterwards. Where
 * BattleNumbers may be null, the calculated lines are left out or replaced by fixed values.
 */
using System.Globalization;
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Explains the parts of the unit info bar, with the current values.</summary>
internal static class UnitTooltips
{
    /// <param name="kind">The meaning of the icon in the bar; null if there is only one kind of icon in its place.</param>
    public static DynamicTooltipDefinition Tell(string title, IReadOnlyCollection<string> lines, Action<Localize>? kind = null)
    {
        // The title and the lines are set as raw text, so callers pass finished, localized
        // strings. Other methods here give AddTitle a term instead.
        var rows = new DynamicTooltipDefinition().AddTitle(text => text.SetRawText(title));
        if (kind != null) rows.AddInfo(kind);
        // Without lines there is no separator, so a tooltip that has only a title doesn't end in
        // an empty section.
        if (lines.Count > 0) rows.AddSeparator();
        foreach (var line in lines) rows.AddDescription(text => text.SetRawText(line));
        return rows;
    }

    /// <summary>Describes the unit, how it fights, and its traits.</summary>
    public static DynamicTooltipDefinition Unit(IVisualUnitData unit)
    {
        // Title and description are looked up separately, first by the model's own id and then by
        // its visual id. A unit can therefore have its own title and a borrowed description. A
        // part found under neither id is left out.
        List<string> lines = [];
        // Some units have no texts of their own and use those of the unit whose model they have.
        foreach (var part in (string[])["Title", "Description"])
            if (Terms.TryGet($"Units/{unit.UnitModel?.Id}_{part}", out var text) || Terms.TryGet($"Units/{unit.UnitModel?.VisualId}_{part}", out text)) lines.Add(text);
        // The pattern with parentheses matches only if there is a rank. A plain "is var rank"
        // would also match null and build a term from nothing.
        if (GetRank(unit) is var (rank, _, _)) lines.Add(HudTexts.Get(rank + "_Description"));
        AddMembers(lines, unit);
        AddWeapons(lines, unit);
        var rows = new DynamicTooltipDefinition().AddTitle(text => text.SetRawText(HudTexts.UnitName(unit)));
        // Strength and class stand above the separator, directly below the name. The class is
        // shown for every unit with a model, the strength only if HasStrength agrees.
        if (unit.UnitModel is { } model && HasStrength(model)) rows.AddStrength(model);
        if (unit.UnitModel is { } fighter) rows.AddClass(fighter);
        if (lines.Count > 0) rows.AddSeparator();
        foreach (var line in lines) rows.AddDescription(text => text.SetRawText(line));
        // The unit's values are left out, because they are already shown beside the portrait.
        return rows.AddUnit(
            null, unit.Traits?.ToArray(), GetAbilities(unit).Select(ability => (ability.Id, ability.IsActiveAbility)), id => unit.Abilities.Find(ability => ability.Id == id)?.AbilityConfiguration, isBelowLine: false);
    }

    /// <summary>Whether the unit has a power and a level. Summoned units and objects have none, and neither do units in battles without a player's progress.</summary>
    public static bool HasStrength(IUnitModel unit) => unit.GetPower() > 1 && unit.GetLevel() > 0;

    /// <summary>The abilities without those that all units have in each round. Active ones come first.</summary>
    public static IEnumerable<IUnitAbility> GetAbilities(IVisualUnitData unit) =>
        (unit.Abilities ?? []).Where(ability => ability.IsTriggeredAbility || ability.IsActiveAbilityAndNotRegularAttack).OrderBy(ability => ability.IsTriggeredAbility);

    public static DynamicTooltipDefinition Faction(IVisualUnitData unit)
    {
        // A faction without a description still gets its title, and the alliance line doesn't
        // depend on that description.
        List<string> lines = [];
        if (Terms.TryGet($"UnitDetails/Faction_Description_{unit.FactionId}", out var text)) lines.Add(text);
        // The alliance isn't stored with the faction but derived from the traits: the first trait
        // that yields an id decides, and without one the line is missing.
        if (unit.Traits?.Select(GrandAlliance.GetGrandAllianceId).FirstOrDefault(id => id != null) is { } alliance)
            lines.Add(HudTexts.Get("UI/BattleHUD_Tooltip_Faction_Alliance", ("ALLIANCE", HudTexts.Get("UnitDetails/Grand_Alliance_" + alliance))));
        return Tell(HudTexts.Get("UnitDetails/Faction_" + unit.FactionId), lines);
    }

    /// <summary>The rank of important units, with the icon that they have on the board; null for all others.</summary>
    public static (string Term, string Sign, string Color)? GetRank(IVisualUnitData unit) => unit switch
    {
        AUnitView { AfterFall.Rises: true } => ("UI/BattleHUD_Rank_Rises", "up", "text"),
        AUnitView { AfterFall.IsOverkill: true } => ("UI/BattleHUD_Rank_Overkill", "broken", "text"),
        AUnitView { IsShownAsBoss: true } => ("UI/BattleHUD_Rank_Boss", "crown", "gold"),
        AUnitView { IsThreatened: true } => ("UI/BattleHUD_Rank_Threatened", "warning", "gold"),
        AUnitView { IsLeader: true } => ("UI/BattleHUD_Rank_Leader", "flag", "gold"),
        _ => null,
    };

    /// <summary>
    /// The term of a rank serves as the title and, with "_Description" appended, as the text, so a
    /// new rank needs both terms. GetRank tests its cases from the top and the first match wins: a
    /// boss that is also threatened is told only as a boss.
    /// </summary>
    public static DynamicTooltipDefinition? Rank(IVisualUnitData unit) =>
        GetRank(unit) is var (term, _, _) ? Tell(HudTexts.Get(term), [HudTexts.Get(term + "_Description")]) : null;

    /// <param name="max">The greatest amount; null if it isn't shown.</param>
    public static DynamicTooltipDefinition Ammunition(int left, int? max)
    {
        var rows = new DynamicTooltipDefinition().AddTitle("UI/ResourcesBar_MachinesOfWarAmmo_Tooltip_Title").AddSeparator()
            .AddDescription(text => KalnLocalization.Tooltips.ResourceBar_MachinesOfWarAmmo(text, left));
        // The maximum gets a section of its own, separator included, so that nothing is left over
        // when it is null.
        if (max is { } most) rows.AddSeparator().AddDescription(text => KalnLocalization.Tooltips.ResourceBar_MachinesOfWarAmmo_MaxInfo(text, most));
        return rows;
    }

    /// <summary>The traits that are explained to players, without those that another trait includes.</summary>
    public static IEnumerable<UnitTrait> GetTraits(IVisualUnitData unit) =>
        unit.Traits is { } traits ? traits.Where(trait => StaticBattleRules.Trait.IsPlayerFacing(trait, traits)) : [];

    public static DynamicTooltipDefinition TraitText(IVisualUnitData unit, UnitTrait trait, BattleNumbers numbers)
    {
        var (name, description) = Trait(trait);
        // A trait without a description begins with an empty list. Tell then draws its separator
        // only if the calculated lines below add something.
        List<string> lines = description == null ? [] : [description];
        // Only traits that trigger an ability have current figures. They follow the fixed
        // description, which stands alone if there are no numbers.
        if (numbers != null && StaticBattleRules.Trait.GetTriggeredAbility(trait) is { } ability)
            lines.AddRange(numbers.Now($"Traits/{trait}", unit.Id, ability, unit.UnitModel?.GetTraitAbilityConfig(trait)));
        return Tell(name, lines, KalnLocalization.Tooltips.BattleHUD_Tooltip_Trait_Title);
    }

    /// <summary>Describes an ability: its kind, its effect, and its current state or the reason why it can't be used any more.</summary>
    public static (string Kind, string Description) Ability(IVisualUnitData unit, IUnitAbility ability, BattleNumbers numbers)
    {
        var isMachine = unit.IsMachineOfWar();
        var configuration = ability.AbilityConfiguration;
        // The cases are tested in this order: a triggered ability is "Secondary" for a machine and
        // "Passive" for others; then regular heals and repairs are "Regular"; then an active
        // ability of a normal unit is "Repeated" if the numbers say so, else "Active". What
        // remains belongs to machines and is "Primary" only if its id is that of the model's
        // primary ability. A machine without a model thus gets "Secondary".
        var kind = HudTexts.Get("UI/AbilityClarification_" + (ability.IsTriggeredAbility ? isMachine ? "Secondary" : "Passive"
            : ability.IsRegularHeal || ability.IsRegularRepair ? "Regular"
            : !isMachine ? ability.ActiveAbility is { } used && numbers?.CanBeRepeated(unit.Id, used.Type) == true ? "Repeated" : "Active" : unit.UnitModel?.GetPrimaryAbility().Id == ability.Id ? "Primary" : "Secondary"));
        // Only melee and ranged are named, on a second line of the kind. Other range types add
        // nothing.
        if (configuration.AttackRangeType is AttackRangeType.Melee or AttackRangeType.Ranged) kind += "\n" + HudTexts.Get("UI/AbilityClarification_" + configuration.AttackRangeType);

        // The second argument is true only for an AUnitView that is not a friend. Units that come
        // from other data get false, just as friends do.
        List<string> lines = [HudTexts.AbilityDescription(ability, unit is AUnitView { IsFriend: false })];
        // An ability has to have an active or a triggered type. The triggered one is read without
        // a check when the active one is missing.
        AbilityType type = ability.ActiveAbility is { } active ? active.Type : ability.TriggeredAbility!.Type;
        // The shield line needs all three: a triggered power-up that gives its target a shield, a
        // configured percentage, and a value above zero.
        if (type.TriggeredAbility is { } triggered && StaticBattleRules.TriggeredAbility.IsPowerUpThatAppliesShieldToTarget(triggered)
            && configuration.TryGetNumberConstant(AbilityConstantType.shieldPct, out var shield) && shield > 0)
            lines.Add(HudTexts.Get("Abilities/PowerUp_Shield_Description", ("shieldPct", shield.ToString())));
        // Current figures are told only while the ability can still be used. For a spent one just
        // the general description remains.
        if (ability.CanStillBeUsed && numbers != null) lines.AddRange(numbers.Now("Abilities/" + ability.Id, unit.Id, type, configuration));
        // The pattern excludes both null and zero, so an ability without a cost gets no line about
        // ammunition.
        if (ability.ActiveAbility?.AmmoCost is > 0 and var cost) lines.Add(HudTexts.Get("UI/BattleHUD_Tooltip_AmmoCost", ("NEEDED", $"{cost}")));
        if (!ability.HasEnoughAmmo) lines.Add(HudTexts.Get("UI/NotEnoughResources_machinesOfWarAmmo_Description"));
        // A spent ability shows no waiting time, because it won't become ready again. The turns
        // come from the numbers if they are there, otherwise from the ability's own cooldown.
        if (ability is { IsInCooldown: true, CanStillBeUsed: true }) lines.Add(HudTexts.Get(KalnLocalization.Flyouts.AbilityCooldown, numbers?.GetTurnsUntilReady(unit, ability) ?? ability.CooldownTurns));
        // At most one line of this chain is added. Being disabled hides the note that the ability
        // is used up, and modifications are told only for active abilities that are neither.
        if (ability.IsDisabled) lines.Add(HudTexts.Get(KalnLocalization.Tooltips.BattleHUD_Tooltip_AbilityDisabledByConfigModification_Description));
        else if (!ability.CanStillBeUsed) lines.Add(HudTexts.Get(KalnLocalization.Tooltips.BattleHUD_Tooltip_AbilityUsed_Description));
        else if (ability.IsActiveAbility && Terms.TryGet($"Abilities/{StaticAbilityVisualRules.CorrectAbilityIdForLoca(ability.Id)}_ModificationsDescription", out var gained))
            lines.Add(BattleNumbers.Describe(gained, unit.ActiveAbilityVariableModifications));
        // The description has line breaks between its parts. All replaces them with spaces, so a
        // part must also read well in running text.
        return (kind, string.Join('\n', lines));
    }

    public static DynamicTooltipDefinition AbilityText(IVisualUnitData unit, IUnitAbility ability, BattleNumbers numbers)
    {
        // The abilities that all units have in each round have no description, so one is composed.
        if (ability.IsRegularAttack)
        {
            List<string> lines = [];
            AddWeapons(lines, unit);
            return Tell(HudTexts.AbilityName(ability), lines).AddInfo(static text => text.Show("UI/BattleHUD_Tooltip_PiercingBar"));
        }
        // The description is used twice: it is shown, and OnDamage searches it to decide whether
        // further rows are needed.
        var (kind, description) = Ability(unit, ability, numbers);
        var rows = new DynamicTooltipDefinition().AddTitle(text => text.SetRawText(HudTexts.AbilityName(ability))).AddInfo(text => text.SetRawText(kind)).AddSeparator().AddDescription(text =>
        {
            text.SetRawText(description);
            ClickableTextLinks.On(text.Label, ability.AbilityConfiguration);
        });
        foreach (var words in OnDamage(unit, description)) rows.AddInfo(words.On);
        return rows;
    }

    /// <summary>Names further influences on the damage of an ability. Without them the forecast over the enemies would seem wrong.</summary>
    public static IEnumerable<Words> OnDamage(IVisualUnitData unit, string description)
    {
        // The search is for the keyword's reference inside the text, not for a translated word. It
        // works in each language, but only as long as the caller passes the description with its
        // markup.
        if (!description.Contains("Keywords/Damage", StringComparison.Ordinal)) yield break;
        yield return new("UI/BattleHUD_BeforeArmour");
        // The class bonus is left out for a unit without a model and for a class that has none.
        if (unit.UnitModel != null && KalnLocalization.Units.ClassBonus(unit.UnitModel.GetProperties().Class) is { } bonus) yield return bonus;
    }

    /// <summary>Describes the unit completely: weapons, effects, abilities and traits.</summary>
    public static string All(IVisualUnitData unit, BattleNumbers? numbers)
    {
        List<string> lines = [];
        // Units with less than 1 damage skip their weapons here, whereas Unit and Damage list the
        // weapons regardless.
        if (unit.Damage >= 1) AddWeapons(lines, unit);
        AddMembers(lines, unit);
        // Each group becomes a single line, with its texts joined by spaces. Groups whose first
        // effect has ended meanwhile yield null and are skipped.
        foreach (var group in unit.EffectIcons ?? [])
            if (TellEffects(unit, group, numbers) is var (effect, does)) lines.Add(Named(EffectName(effect), string.Join(' ', does)));
        // The numbers may be null here in spite of the exclamation mark. Ability checks them at
        // each use, so it has to keep doing that.
        foreach (var ability in GetAbilities(unit))
            lines.Add(Named(HudTexts.AbilityName(ability), Ability(unit, ability, numbers!).Description.Replace('\n', ' ')));
        // A trait without a description is listed by its name alone, without a colon.
        foreach (var (name, text) in GetTraits(unit).Select(Trait)) lines.Add(text == null ? name : Named(name, text));
        return string.Join('\n', lines);
    }

    public static string Named(string name, string text) => $"<style=KEY>{name}:</style> {text}";

    /// <summary>The rewards for defeating the unit. If they are drawn at random, all possible ones are listed.</summary>
    public static DynamicTooltipDefinition Loot(IVisualUnitData unit)
    {
        // The player's progress may be missing. Drop tables then can't be resolved, and the loot
        // entry itself is shown in place of its possible rewards.
        var player = Globals.Get()?.userProgression;
        var rows = new DynamicTooltipDefinition().AddTitle(KalnLocalization.Ui.TreasureBeach_LootTooltip_Title);
        var isFirst = true;
        foreach (var loot in unit.UnitModel?.GetLootRewards() ?? [])
        {
            // Entries without a reward are skipped before the separator is added and before
            // isFirst changes, so they leave no empty section or extra space behind.
            if (loot.Reward is not { } reward) continue;
            rows.AddSeparator();
            if (!isFirst) rows.AddSpace();
            isFirst = false;
            if (loot.HasProbability) rows.AddTitle(KalnLocalization.Ui.PossibleReward).AddDescription(text => KalnLocalization.Ui.PossibleRewardWithProbability(text, loot.Probability));
            rows.AddDescription(RewardKinds.Of(reward).Title(reward, player).On);
            // Only a drop table is resolved into its possible rewards, each converted by
            // InPercent. Its id is expected to be set. Other rewards give null and use the
            // fallback below.
            var drawn = reward.Type == RewardType.DropTable ? player?.DropChanceCalculator.GetPossibleRewards(reward.Id!, loot.Source).ConvertAll(it => it.InPercent()) : null;
            // An empty result counts like a missing one, so the row always has at least the loot
            // entry to show.
            rows.Add(new DynamicTooltipPossibleRewards(drawn is { Count: > 0 } ? drawn : [loot]));
        }
        return rows;
    }

    /// <summary>
    /// The callback reads the health when it runs, not when the tooltip is built.
    /// </summary>
    public static DynamicTooltipDefinition Health(IVisualUnitData unit) => Stat(
        unit, "Health", null, [new(unit.MaxHealthModifications, false)],
        text => KalnLocalization.Tooltips.UnitInfoHUD_HealthDescription(text, unit.Health, unit.MaximumHealth));

    /// <summary>Explains both kinds of armour.</summary>
    public static DynamicTooltipDefinition Armor(IVisualUnitData unit)
    {
        // The rows rest on the fixed armour. The two additions exclude each other: the first needs
        // both kinds and a remaining amount, the second a unit without the other kind. If that
        // amount has dropped to 0, neither is added.
        var rows = Stat(unit, "FixedArmor", null, [new(unit.FixedArmorModifications, false)]);
        if (unit is { HasFixedArmor: true, HasArmor: true, Armor: > 0 }) rows.AddDescription(text => text.Show("UI/BattleHUD_Tooltip_WearingArmor", ("AMOUNT", unit.Armor)));
        return unit.HasArmor ? rows : rows.AddDescription(text => text.Show("UI/BattleHUD_Tooltip_ArmorBar"));
    }

    /// <summary>The total chance that a hit is blocked. Chances from effects are added to the unit's own as separate attempts.</summary>
    public static int GetBlockChance(IVisualUnitData unit)
    {
        // The calculation multiplies the chances that each attempt fails. With an own chance of 30
        // and an extra one of 50, 70 * 0.5 = 35 remains, so the result is 65 and not 80. Each
        // chance is limited to 0 to 100 first, which keeps the result in that range too.
        var failing = 100f - Math.Clamp(unit.GetCurrentStatAmount(StatType.BlockChance), 0, 100);
        // Extra attempts that block no damage don't count towards the total.
        foreach (var extra in GetExtraBlocks(unit))
            if (extra.Damage > 0) failing *= 1 - Math.Clamp(extra.Chance, 0, 100) / 100f;
        // Rounding comes only at the end, so that the errors of several attempts don't add up.
        return (int)MathF.Round(100 - failing);
    }

    /// <summary>
    /// Both GetBlockChance and Block take their extra attempts from here, so a change affects the
    /// total as well as the list that explains it.
    /// </summary>
    private static IEnumerable<KalnLocalization.Tooltips.AdditionalDamageChance> GetExtraBlocks(IVisualUnitData unit) => KalnLocalization.Tooltips.GetValidAdditionalBlockValues(
        unit.Effects ?? [], unit.BlockChanceAdditionalValues, unit.BlockDamageAdditionalValues, unit.BlockDamage, unit.BlockDamageModification).Values;

    /// <param name="weakenedBy">The effects that reduce each hit but not the attack value itself.</param>
    public static DynamicTooltipDefinition Damage(IVisualUnitData unit, List<EffectType>? weakenedBy = null)
    {
        var rows = Stat(unit, "Damage", unit.DamageOverride, [new(unit.GetActiveDamageModifications(), false)]);
        foreach (var effect in weakenedBy ?? []) rows.AddDescription(text => text.Show(KalnLocalization.UnitEffects.DescriptionTerm(effect)));
        List<string> weapons = [];
        AddWeapons(weapons, unit);
        // This separator sets the weapons apart from the stat's changes. It has to wait for the
        // list, since a unit without weapons needs none.
        if (weapons.Count > 0) rows.AddSeparator();
        foreach (var weapon in weapons) rows.AddDescription(text => text.SetRawText(weapon));
        return rows;
    }

    /// <summary>Describes a weapon's range and number of hits, including effects.</summary>
    public static DynamicTooltipDefinition Weapon(IVisualUnitData unit, WeaponProfile weapon)
    {
        DynamicTooltipDefinition rows = new();
        // The extra range goes into a new profile, so the unit's own one stays unchanged and
        // repeated calls don't add it again. Only these four values are carried over; another one
        // that the tooltip needs must be copied here too. A range of null stays null, and melee
        // weapons keep the profile they came with.
        if (weapon.IsRanged) weapon = new() { DamageProfileType = weapon.DamageProfileType, DamageProfile = weapon.DamageProfile, Hits = weapon.Hits, Range = weapon.Range + unit.GetExtraRange() };
        KalnLocalization.Tooltips.CreateWeaponsDynamicTooltipDefinition(
            rows, [weapon], unit.Damage, unit.Traits?.ToArray() ?? [], unit.GetExtraHitsModification(weapon.IsMelee), unit.Effects, unit.GetExtraHitsModifications(weapon.IsMelee),
            weapon.IsMelee ? unit.ExtraPierceMeleeModifications : unit.ExtraPierceRangedModifications);
        return rows;
    }

    public static DynamicTooltipDefinition Movement(IVisualUnitData unit) =>
        Stat(unit, "Movement", unit.MovementOverride, [new(unit.GetActiveMovementModifications(), false)]);

    /// <summary>
    /// The range has two separate sources of change, and both are handed over so that the causes of
    /// each can be listed.
    /// </summary>
    public static DynamicTooltipDefinition Range(IVisualUnitData unit) => Stat(unit, "Range", null, [new(unit.RangeModifications, false), new(unit.ExtraRangeModifications, false)]);

    public static DynamicTooltipDefinition Block(IVisualUnitData unit)
    {
        var (chance, damage) = (unit.GetCurrentStatAmount(StatType.BlockChance), unit.GetCurrentStatAmount(StatType.BlockDamage));
        var rows = new DynamicTooltipDefinition().AddTitle(KalnLocalization.Tooltips.HeroDetails_BlockTitle).AddSeparator();
        // The unit's own block is told only with a chance above zero. Extra attempts follow
        // independently, so a unit can have just those.
        if (chance > 0)
        {
            rows.AddDescription(text => KalnLocalization.Tooltips.HeroDetails_BlockDescription(text, damage, chance));
            AddChanges(rows, unit, unit.BlockChanceOverride, new(unit.GetActiveBlockChanceModifications(), true), new(unit.BlockDamageModifications, false));
        }
        // If the own block has been told, the first extra one is no longer the first entry and
        // needs a space before it.
        var isFirst = chance <= 0;
        foreach (var extra in GetExtraBlocks(unit))
        {
            // The callback below captures this copy, which is new in each pass. It would see false
            // if it captured isFirst and ran after the end of the pass, where that variable
            // changes.
            var first = isFirst;
            if (!first) rows.AddSpace();
            rows.AddInfo(text => KalnLocalization.Tooltips.HeroDetails_AdditionalBlockDescription(text, extra.EffectType, extra.Damage, extra.Chance, first))
                .AddSeparator().AddInfo(text => KalnLocalization.Tooltips.HeroDetails_CustomStatModificationSource(text, extra.EffectType));
            isFirst = false;
        }
        return rows;
    }

    public static DynamicTooltipDefinition Critical(IVisualUnitData unit)
    {
        var (chance, damage) = (unit.CriticalChance + unit.CriticalChanceModification, unit.CriticalDamage + unit.CriticalDamageModification);
        var rows = new DynamicTooltipDefinition().AddTitle(KalnLocalization.Tooltips.HeroDetails_CriticalTitle);
        // Without a chance of critical hits the tooltip consists of its title alone.
        if (chance <= 0) return rows;
        rows.AddSeparator().AddDescription(text => KalnLocalization.Tooltips.HeroDetails_CriticalDescription(text, damage, chance)).AddDescription(static text => text.Show("Keywords/Overkill"));
        AddChanges(rows, unit, null, new(unit.CriticalChanceModifications, true), new(unit.CriticalDamageModifications, false));
        return rows;
    }

    /// <summary>Explains a shield and its source. The unit's own shield protects it, while an enemy's holds it captive.</summary>
    public static DynamicTooltipDefinition Shield(IVisualUnitData unit)
    {
        var (now, most, source) = (unit.Shield, unit.MaxShield, unit.ShieldSource);
        List<string> lines = [];
        // Write returns the name and fills the other two as a side effect, so it has to run in
        // each branch before Tell is called at the end.
        string name, text = "", amount = "";
        if (unit.HasEnemyShield)
        {
            // The duration is that of the effect which created the shield. It is null, and no line
            // about turns follows, if that effect is gone or has no limit.
            var turns = unit.Effects?.TryGetValue(unit.ShieldCreatedByEffect, out var effect) == true ? effect.RemainingTurns : null;
            name = Write((title, description, info) => KalnLocalization.Tooltips.UnitInfoHUD_CageHealth(title, description, info, now, most, turns));
            AddTurns(lines, turns);
        }
        // Some shields come from the rules of the mode instead of a unit.
        else if (source?.TriggeredAbility is TriggeredAbilityType.EnvStartProtection or TriggeredAbilityType.EnvCapturePointShield or TriggeredAbilityType.EnvReinforcementShield)
        {
            // This variant fills a fourth label, the origin. Its text becomes a line of its own,
            // while Write collects the other three as usual.
            name = Write((title, description, info) => lines.Add(HudTexts.Get(from =>
                KalnLocalization.Tooltips.UnitInfoHud_ShieldHealth_EnvironmentAbility(title, description, info, from, now, most, source))));
        }
        else name = Write((title, description, info) => KalnLocalization.Tooltips.UnitInfoHUD_ShieldHealth(title, description, info, now, most, source));
        // The description comes first, then the origin or the turns. The amount takes the place of
        // the kind, directly below the title.
        return Tell(name, [text, .. lines], label => label.SetRawText(amount));

        // HudTexts.Get hands a label to the callback and returns the text that it received. The
        // calls are nested because one method fills all three labels at once: the innermost
        // callback does that, then the amount, the text and finally the name are read on the way
        // out. The nested calls thus need a label each.
        string Write(Action<Localize, Localize, Localize> tell) =>
            HudTexts.Get(title => text = HudTexts.Get(description => amount = HudTexts.Get(info => tell(title, description, info))));
    }

    /// <summary>Null if the effects have ended meanwhile.</summary>
    public static DynamicTooltipDefinition? Effects(IVisualUnitData unit, UnitEffectGroup group, BattleNumbers? numbers = null) =>
        TellEffects(unit, group, numbers) is var (main, lines) ? Tell(EffectName(main), lines, KalnLocalization.Tooltips.BattleHUD_Tooltip_UnitEffect_Title) : null;

    /// <summary>Explains a single effect, also one without an icon.</summary>
    public static DynamicTooltipDefinition? Effect(IVisualUnitData unit, UnitEffectState effect, BattleNumbers? numbers)
    {
        // TellEffects works with ids, so the effect is first looked up among the unit's current
        // ones to learn its id. It then forms a group of one. An effect that the unit no longer
        // has gives null.
        foreach (var (id, upon) in unit.Effects ?? [])
            if (upon == effect) return Effects(unit, new() { IconEffectType = effect.Type, EffectIds = [id] }, numbers);
        return null;
    }

    private static (UnitEffectState Main, List<string> Lines)? TellEffects(IVisualUnitData unit, UnitEffectGroup group, BattleNumbers? numbers)
    {
        // The first id stands for the whole group. If its effect has ended, the result is null
        // even when later ones are still active.
        if (group.EffectIds.Count == 0 || unit.Effects == null || !unit.Effects.TryGetValue(group.EffectIds[0], out var main)) return null;
        List<string> lines = [];
        foreach (var id in group.EffectIds)
            if (unit.Effects.TryGetValue(id, out var effect)) AddEffect(lines, unit, id, effect, numbers);
        // Several enemies may have caused the same effect.
        lines = [.. lines.Distinct()];
        // State, level and turns are told once, from the first effect, and after the duplicates
        // are removed. Other effects of the group may have different values, which are not shown.
        AddState(lines, main);
        AddLevel(lines, main.Type, main.CurrentLevel);
        AddTurns(lines, main.RemainingTurns);
        if (main.Type == EffectType.AttemptsDebuff && numbers?.Attempts is { } attempts) lines.Add(HudTexts.Get(KalnLocalization.GuildWars.AttemptsDebuffInfo, attempts));
        return (main, lines);
    }

    /// <summary>The effect by which an enemy holds or provokes the unit, with a text that names him; null without one.</summary>
    public static (UnitEffectState Effect, string Text)? Holder(IVisualUnitData unit)
    {
        if (unit.Effects == null) return null;
        // The first effect with a usable text wins. If several hold the unit, the others are not
        // mentioned.
        foreach (var (_, effect) in unit.Effects)
            if (StateText(effect) is { } text) return (effect, text);
        return null;
    }

    private static void AddState(List<string> lines, UnitEffectState effect)
    {
        if (StateText(effect) is { } text) lines.Add(text);
    }

    /// <summary>The text that names the other unit of the effect; null if the effect has none.</summary>
    private static string? StateText(UnitEffectState effect)
    {
        // An empty translation counts as no text, so callers never add a blank line.
        if (!Terms.TryGet(KalnLocalization.UnitEffects.StateTerm(effect.Type), out var state) || state.Length == 0) return null;
        // Each placeholder is paired with the unit that replaces it. A text without placeholders
        // passes through unchanged and needs no unit.
        foreach (var (name, unit) in (ReadOnlySpan<(string, IVisualUnitData?)>)[("{[BondedUnit]}", effect.BondedUnit), ("{[SourceUnit]}", effect.SourceUnit)])
        {
            if (!state.Contains(name, StringComparison.Ordinal)) continue;
            // A text that names a missing unit is dropped entirely, since the raw placeholder
            // would be visible otherwise.
            if (unit == null) return null;
            state = state.Replace(name, HudTexts.UnitName(unit), StringComparison.Ordinal);
        }
        return state;
    }

    /// <summary>Explains an icon that stands for several effects, with a text for each of them.</summary>
    public static DynamicTooltipDefinition? ViewEffect(IVisualUnitData unit, ViewEffectType type, BattleNumbers? numbers)
    {
        if (unit.ViewEffects == null || !unit.ViewEffects.TryGetValue(type, out var view)) return null;
        List<string> lines = [];
        // These hold the name and text of a family as long as it is the only one. They decide
        // below whether the tooltip takes the name of the effect or that of the icon.
        var (only, onlyDoes) = (default(string), "");
        // A unit that is not held up by ice gets a different text for icy ground.
        var term = type == ViewEffectType.TileIce && unit is AUnitView it && !it.IsHeldUpBy(EffectType.Ice) ? "UnitEffects/TileIce_Passing_Description" : KalnLocalization.ViewEffects.DescriptionTerm(type);
        // The general text serves only icons without contributing effects. Otherwise the families
        // explain the icon, and effects that have ended meanwhile are filtered out before
        // grouping.
        if (view.ContributingEffects.Count == 0 && Terms.TryGet(term, out var text)) lines.Add(text);
        // Related effects share a text, with the remaining time of the first one.
        foreach (var family in view.ContributingEffects.Where(part => unit.Effects?.ContainsKey(part.EffectId) == true).GroupBy(part => StaticBattleRules.Effect.GetBaseEffectType(unit.Effects[part.EffectId].Type)))
        {
            var first = unit.Effects[family.First().EffectId];
            List<string> does = [];
            HashSet<EffectType> known = [];
            // False sorts before true, so effects without a stat are described before the changes
            // of values.
            foreach (var part in family.OrderBy(part => part.StatType != null))
            {
                var effect = unit.Effects[part.EffectId];
                // A type is told once per family unless it is cumulative, in which case each
                // instance counts.
                if (!known.Add(effect.Type) && !StaticBattleRules.Effect.IsCumulative(effect.Type)) continue;
                // A chained block chance is a separate attempt, so it gets its own wording instead
                // of being told as a change of the unit's chance. Contributions that change no
                // stat are described like ordinary effects.
                if (part is { isStatModifier: true, StatType: { } stat }) does.Add(part.IsChain && stat == StatType.BlockChance ? ExtraBlock(unit, part) : Change(stat, part.StatValue));
                else AddEffect(does, unit, part.EffectId, effect, numbers);
            }
            AddState(does, first);
            AddLevel(does, family.Key, first.CurrentLevel);
            AddTurns(does, first.RemainingTurns);
            // The effects of a family may come from different abilities. The last known source
            // gives the name, or none if all are unknown.
            var name = EffectName(family.Key, family.Select(part => unit.Effects[part.EffectId].SourceAbility).LastOrDefault(source => source != null));
            // Full stops are removed before joining and one is added at the end, so "A." and "B"
            // become "A. B." without doubled stops.
            var told = string.Join(". ", does.Distinct().Select(line => line.TrimEnd('.')));
            // The condition below the line is checked for each family. A second one makes the
            // count 2 and clears the single name again, and a family without any text never sets
            // it.
            lines.Add(does.Count == 0 ? name : $"{name}: {told}.");
            (only, onlyDoes) = lines.Count == 1 && does.Count > 0 ? (name, $"{told}.") : (null, "");
        }
        // A single effect has a better name than the kind to which its icon belongs.
        if (only != null) lines = [onlyDoes];
        // These are the turns of the icon itself. They are added after a single family has
        // replaced the lines, or they would be lost.
        AddTurns(lines, view.RemainingTurns);
        return Tell(only ?? HudTexts.Get(KalnLocalization.Tooltips.UnitViewEffectTitle, type), lines, view.ContributingEffects.Count == 0 ? KalnLocalization.Tooltips.BattleHUD_Tooltip_UnitEffect_Title : null);
    }

    /// <summary>Names the additional chance of a block, which is separate from the unit's own.</summary>
    private static string ExtraBlock(IVisualUnitData unit, UnitViewEffectContributingEffect part) => HudTexts.Get(KalnLocalization.Tooltips.HeroDetails_CompositeEffectExtraBlockChanceEntry, part.StatValue, (unit.BlockDamageAdditionalValues?.TryGetValue(part.EffectId, out var own) == true ? own : unit.BlockDamage));

    private static (string Name, string? Description) Trait(UnitTrait trait) =>
        (HudTexts.Get(KalnLocalization.Traits.TraitNameTerm(trait)), Terms.TryGet(KalnLocalization.Traits.TraitDescriptionTerm(trait), out var text) ? text : null);

    public static string EffectName(UnitEffectState effect) => EffectName(effect.Type, effect.SourceAbility);

    /// <summary>
    /// An active ability is preferred as the source and a triggered one is the fallback. Without a
    /// source the name depends on the type alone.
    /// </summary>
    private static string EffectName(EffectType effect, AbilityType? source) =>
        HudTexts.EffectName(effect, source is { } ability ? ability.ActiveAbility?.ToString() ?? ability.TriggeredAbility?.ToString() : null);

    private static void AddEffect(List<string> lines, IVisualUnitData unit, EntityId id, UnitEffectState effect, BattleNumbers? numbers)
    {
        // Most detail comes from the actual changes that this effect causes, found by its id in
        // each stat. Types with a custom description skip the search and go straight to their
        // text.
        if (!StaticBattleRules.Effect.IsStatModifierWithCustomDescription(effect.Type))
        {
            var found = false;
            foreach (var (stat, modifications) in unit.GetAllStatModifications())
            {
                // A stat without modifications, one that this effect doesn't touch, and a change
                // of 0 are all passed over.
                if (modifications?.TryGetValue(id, out var value) != true || value == 0) continue;
                lines.Add(Change(stat, value));
                found = true;
            }
            // Concrete changes replace the general description, which is used only if none was
            // found.
            if (found) return;
        }
        // The numbers fill in the description if they can. Without them, or if they return null,
        // the text is shown as it is.
        if (Terms.TryGet(KalnLocalization.UnitEffects.DescriptionTerm(effect.Type), out var text)) lines.Add(numbers?.Describe(unit, effect, text) ?? text);
    }

    private static string Change(StatType stat, int value)
    {
        // These stats are percentages and use the terms ending in "_Pct". A new stat of that kind
        // has to be added here, or its unit is missing.
        var isPercent = stat is StatType.BlockChance or StatType.CriticalChance or StatType.EvasionChance or StatType.ExtraPierceMelee or StatType.ExtraPierceRanged;
        // The term expresses the direction and the amount has no sign: -20 on the block chance
        // gives the debuff term with "_Pct" and "20". The cast to long matters because Math.Abs
        // throws for the smallest int.
        return HudTexts.Get(
            (value < 0 ? "UnitEffects/GenericDebuff_Entry_Description" : "UnitEffects/GenericBuff_Entry_Description") + (isPercent ? "_Pct" : ""),
            ("Stat", HudTexts.Get(KalnLocalization.Units.StatNameTerm(stat))), ("Amount", Math.Abs((long)value).ToString()));
    }

    private static void AddLevel(List<string> lines, EffectType type, int level)
    {
        if (!StaticBattleRules.Effect.HasLevel(type)) return;
        // A type may have its own wording for the level; the general term is the fallback.
        var own = $"UnitEffects/{KalnLocalization.UnitEffects.GetUnitEffectKey(type)}_EffectLevel";
        lines.Add(HudTexts.Get(Terms.Has(own) ? own : "UnitEffects/EffectLevel", ("EffectLevel", level.ToString())));
    }

    private static void AddTurns(List<string> lines, int? turns)
    {
        // Null means no line at all, while 0 is still told.
        if (turns is { } left) lines.Add(HudTexts.Get(KalnLocalization.UnitEffects.TurnsLeft, left));
    }

    /// <summary>Tells the number of members in a squad. It explains the sections of the bar and the low forecasts.</summary>
    private static void AddMembers(List<string> lines, IVisualUnitData unit)
    {
        // On the board only living members count: a squad of 3 that lost one gives 2. Other data
        // gives the model's full number, or 1 without a model, and a single member is not
        // mentioned.
        var members = unit is AUnitView view ? view.AliveMembers : unit.UnitModel?.GetStats().NumberOfMembers ?? 1;
        if (members > 1) lines.Add(HudTexts.Get("UI/BattleHUD_Members", ("COUNT", $"{members}")));
    }

    private static void AddWeapons(List<string> lines, IVisualUnitData unit)
    {
        foreach (var weapon in unit.Weapons ?? [])
        {
            // Melee and ranged weapons have separate bonuses for hits and piercing, so both are
            // chosen anew for each weapon.
            var (extraHits, extraPiercing) = (unit.GetExtraHitsModification(weapon.IsMelee), weapon.IsMelee ? unit.ExtraPierceMeleeModification : unit.ExtraPierceRangedModification);
            var piercing = weapon.DamageProfile == null ? 0 : StaticBattleRules.Damage.GetPiercingRatio(weapon.DamageProfile, unit.Traits?.ToArray() ?? []);
            // Changed limits the sum and colours it only if it differs from the own value. 3 with
            // +1 gives a green 4, and a piercing of 90 with +20 a green 100. At a limit, 100 with
            // +20 stays a plain 100. A weapon without a range counts as 1.
            lines.Add(HudTexts.Get(
                weapon.IsMelee ? "UI/BattleHUD_Tooltip_Weapon_Melee" : "UI/BattleHUD_Tooltip_Weapon_Ranged", ("HITS", Changed(weapon.Hits, extraHits)),
                ("TYPE", HudTexts.Get(KalnLocalization.Units.WeaponDamageProfileNameTerm(weapon.DamageProfileType))), ("RANGE", Changed(weapon.Range ?? 1, unit.GetExtraRange())), ("PIERCING", Changed(piercing, extraPiercing, most: 100))));
        }

        // Values that are changed by effects are green or red.
        static string Changed(int own, int by, int most = int.MaxValue) => Math.Clamp(own + by, 0, most) is var now && now == own ? $"{own}" : $"<color={(by > 0 ? "#5FD86B" : "#FF6B5E")}>{now}</color>";
    }

    /// <param name="amount">The remaining amount.</param>
    private static DynamicTooltipDefinition Stat(
        IVisualUnitData unit, string name, StatOverrideData? replacement, KalnLocalization.Tooltips.ModifiableStatModifications[] modifications, Action<Localize>? amount = null)
    {
        // The name completes two terms, the title and the description, so "Health" needs
        // "UI/Unit_Health" and "UI/Unit_Stat_Description_Health".
        var rows = new DynamicTooltipDefinition().AddTitle("UI/Unit_" + name);
        if (amount != null) rows.AddInfo(amount);
        rows.AddSeparator().AddDescription(text => text.Show("UI/Unit_Stat_Description_" + name));
        AddChanges(rows, unit, replacement, modifications);
        return rows;
    }

    /// <summary>
    /// Missing effects are replaced by an empty collection. In the modifications that callers here
    /// pass, the flag is true for chances and false for plain amounts.
    /// </summary>
    private static void AddChanges(
        DynamicTooltipDefinition rows, IVisualUnitData unit, StatOverrideData? replacement, params KalnLocalization.Tooltips.ModifiableStatModifications[] modifications) =>
        KalnLocalization.Tooltips.CreateModifiableStatDynamicTooltipDefinition(rows, unit.Effects ?? [], replacement, modifications);
}
