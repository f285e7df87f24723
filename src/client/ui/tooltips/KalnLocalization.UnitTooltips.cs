/*
 * Fills labels and tooltip rows with localized texts about weapons, abilities, traits, factions
 * and heroes. The simple methods pick a term, often with the help of Units, Traits or Abilities,
 * and show it with named values in the label they are given. CreateWeaponsDynamicTooltipDefinition
 * instead appends rows to a definition, with the weapon methods as callbacks that receive their
 * label later. The methods keep nothing between calls, so they need no order.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

// Weapons, heroes and what they can do
public static partial class KalnLocalization
{
    public static partial class Tooltips
    {
        /// <summary>
        /// The ratio is passed on unscaled, although the placeholder is named as a percentage.
        /// </summary>
        public static void DamageProfile(Localize tooltip, DamageProfileType damageProfileType, DamageProfileDto damageProfile) =>
            tooltip.Show(Units.WeaponDamageProfileTooltipTerm(damageProfileType), ("piercingDmgPct", damageProfile.PiercingRatio));

        public static void WeaponProfileTitle(Localize label, WeaponProfile weaponProfile) => label.Show($"UI/WeaponProfile_{Kind(weaponProfile)}_Title");

        /// <param name="line">1 tells whom it reaches, 2 how often it hits.</param>
        public static void WeaponProfile_Description(Localize label, WeaponProfile weaponProfile, int line, int attackDamage, int extraHits) => label.Show(
            $"UI/WeaponProfile_{Kind(weaponProfile)}_Description{line}", ("RANGE", weaponProfile.Range), ("HITS", weaponProfile.Hits + extraHits), ("DAMAGE", attackDamage));

        public static void WeaponProfile_DamageType(Localize label, WeaponProfile weaponProfile) =>
            label.Show("UI/WeaponProfile_DamageType", ("DAMAGE_TYPE", Units.WeaponDamageProfileNameTerm(weaponProfile.DamageProfileType)));

        /// <summary>Every way in which a unit can strike, and what effects add to that.</summary>
        public static void CreateWeaponsDynamicTooltipDefinition(
            DynamicTooltipDefinition tooltipDefinition, IEnumerable<WeaponProfile> weaponProfiles, int unitDamage, ICollection<UnitTrait> unitTraits, int extraHits = 0,
            IReadOnlyDictionary<EntityId, UnitEffectState>? unitEffects = null, OrderedDictionary<EntityId, int>? unitExtraHitsModifications = null,
            OrderedDictionary<EntityId, int>? unitExtraPierceModifications = null)
        {
            tooltipDefinition.AddTitle(UnitInfoHUD_WeaponProfilesTitle);
            foreach (var weapon in weaponProfiles)
            {
                // Piercing depends on the unit's traits as well as the weapon, so it is worked out
                // per weapon. The weapon must have a DamageProfile, as null is not checked.
                var piercingRatio = StaticBattleRules.Damage.GetPiercingRatio(weapon.DamageProfile!, unitTraits);
                // Each pass has its own weapon and piercingRatio, so callbacks that run after the
                // loop still describe the right weapon. With 2 hits and 1 extra hit, HITS is 3.
                tooltipDefinition.AddSeparator().AddSubtitle(title => WeaponProfileTitle(title, weapon))
                    .AddDescription(text => WeaponProfile_Description(text, weapon, 1, unitDamage, extraHits)).AddDescription(text => WeaponProfile_Description(text, weapon, 2, unitDamage, extraHits))
                    .Add(new DynamicTooltipInfoList([text => WeaponProfile_DamageType(text, weapon), text => WeaponProfile_PiercingDamage(text, piercingRatio)]));
            }
            // Damage belongs to the unit and is the same for all its weapons, so it is shown once
            // below them.
            tooltipDefinition.AddSeparator().AddDescription(text => WeaponProfile_Damage(text, unitDamage));
            // Stops before the separator when there is nothing to list below it. && binds tighter
            // than ||: one filled dictionary is enough to go on, so the other can still be null or
            // empty below.
            if (unitEffects == null || unitExtraHitsModifications is not { Count: > 0 } && unitExtraPierceModifications is not { Count: > 0 }) return;
            tooltipDefinition.AddSeparator();
            // These entries only explain the bonuses. The hits shown above come from extraHits, so
            // the caller must keep both in step.
            CreateModifiableStatDynamicTooltipDefinition(tooltipDefinition, unitEffects, null, new(unitExtraHitsModifications, false), new(unitExtraPierceModifications, true));
        }

        /// <summary>
        /// No level is chosen here: abilityConfig goes unchanged to CurrentLevelDescription. Both
        /// labels are filled as for a released ability.
        /// </summary>
        public static void AbilityFirstLevel(
            Localize title, Localize description, string abilityId, StatefulAbilityConfiguration? abilityConfig, string? ownerUnitId, string? variableValueOverride = null)
        {
            Abilities.Name(title, abilityId, isReleased: true, isActive: null);
            Abilities.CurrentLevelDescription(description, abilityId, abilityConfig, ownerUnitId, isReleased: true, isActive: null, variableValueOverride);
        }

        /// <summary>Either label may be missing.</summary>
        public static void Trait(Localize? title, Localize? description, UnitTrait trait, StatefulAbilityConfiguration? traitAbilityConfig)
        {
            if (title != null) title.Show(Traits.TraitNameTerm(trait));
            // Only the description uses the config, so it can be null when just the name is
            // wanted.
            if (description != null) Traits.TraitDescription(description, trait, traitAbilityConfig);
        }

        /// <summary>
        /// Puts one faction name on each line, in the order of the ids.
        /// </summary>
        public static void Alliance(Localize tooltip, string allianceId, IEnumerable<string> factionIds) =>
            tooltip.Show(Units.GrandAllianceTooltipNameTerm(allianceId), ("FACTIONS", string.Join("\n", factionIds.Select(Units.FactionName))));

        public static void HeroDetails_HeroDescription(Localize title, Localize description, Localize info, string unitId, string factionId)
        {
            title.Show(Units.UnitNameTerm(unitId));
            description.Show(Units.UnitDescriptionTerm(unitId));
            info.Show(Units.StylizedFactionNameTerm(factionId));
        }

        /// <summary>
        /// Here info tells the faction's alliance, while in HeroDetails_HeroDescription it names
        /// the faction itself.
        /// </summary>
        public static void UnitFactionTrait(Localize title, Localize description, Localize info, string factionId)
        {
            Units.FactionName(title, factionId);
            Units.FactionDescription(description, factionId);
            Units.FactionAllianceInfo(info, factionId);
        }

        /// <summary>
        /// The result is part of the localization keys, as in UI/WeaponProfile_Melee_Title, so
        /// changing it requires matching keys.
        /// </summary>
        private static string Kind(WeaponProfile weapon) => weapon.IsMelee ? "Melee" : "Ranged";
    }
}
