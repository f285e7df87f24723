/*
 * Turns balancing numbers from the global values into ability configurations, one table keyed by
 * triggered ability and one keyed by unit trait. Both loaders read the values they are given, pair
 * each number with the constant type under which an ability looks it up, and pass the pairs to one
 * shared helper that stores them as text. Nothing is kept between calls: each call builds a new
 * table, so values changed afterwards only show up once the loader is called again.
 */
using System.Globalization;
using KalnBattle;

namespace KalnMeta;

/// <summary>The configurations of abilities that come with tiles, traits and damage: their numbers are global values.</summary>
public static class GlobalAbilities
{
    /// <summary>
    /// Builds the table in one expression, with one entry per ability. The ordered dictionary keeps
    /// the entries in the order written here, so inserting one in the middle shifts the index of
    /// those after it. Both the global values and their trait variables must be present, as they
    /// are read without a null check.
    /// </summary>
    public static OrderedDictionary<TriggeredAbilityType, AbilityConfiguration> LoadPassives(GlobalValuesDTO globals)
    {
        // Numbers come from two places: some abilities read the global values directly, others the
        // trait variables nested in them.
        var traits = globals.traitVariables;
        // Entries are set through the indexer, so a key written twice would not throw: the later
        // entry would silently replace the earlier one. The sign matters too. The shrub and swamp
        // bonuses are negated before they are stored as a defense bonus, so a shrub bonus of 20
        // becomes "-20", while those for spider web, dry bush and sturdy keep their sign. An
        // ability with two values of one kind uses numbered constant types: battle fatigue keeps
        // its normal flee chance under chance and the overkill one under chance_2.
        return new()
        {
            [TriggeredAbilityType.ShrubDefenseBonus] = Constants((AbilityConstantType.DefenseBonus, -globals.shrubBonus)),
            [TriggeredAbilityType.FirstAidHeal] = Constants((AbilityConstantType.HealPercentage, globals.firstAidRecovery)),
            [TriggeredAbilityType.EnvFireTileDamage] = Constants((AbilityConstantType.hpPct, globals.fireDmgPct)),
            [TriggeredAbilityType.VinesTileDamage] = Constants((AbilityConstantType.hpPct, globals.vinesDmgPct)),
            [TriggeredAbilityType.SwampBlockMovement] = Constants((AbilityConstantType.DefenseBonus, -globals.swampBonus)),
            [TriggeredAbilityType.BleedingDamage] = Constants((AbilityConstantType.hpPct, globals.bleedingDmgPct)),
            [TriggeredAbilityType.SpiderWebDefenseBonus] = Constants((AbilityConstantType.DefenseBonus, globals.spiderWebBonus)),
            [TriggeredAbilityType.PolearmAbility] = Constants((AbilityConstantType.attackBonus, globals.polearmBonus)),
            [TriggeredAbilityType.SturdyAbility] = Constants((AbilityConstantType.DefenseBonus, globals.sturdyRangedBonus)),
            [TriggeredAbilityType.DryBushDefenseBonus] = Constants((AbilityConstantType.DefenseBonus, globals.dryBushBonus)),
            [TriggeredAbilityType.DryBushFireSpread] = Constants((AbilityConstantType.spreadProbability, globals.dryBushFireSpreadProbability)),
            [TriggeredAbilityType.LooterAbility] = Constants((AbilityConstantType.lootMultiplierIncreasePct, globals.lootMultiplierIncreasePct)),
            [TriggeredAbilityType.TerrifyingAbility] = Constants((AbilityConstantType.defensePct, globals.terrifyingBonus)),
            [TriggeredAbilityType.NightVisionAbility] = Constants((AbilityConstantType.extraDmgPct, globals.nightVisionBonus)),
            [TriggeredAbilityType.MossvekAbility] = Constants((AbilityConstantType.extraDmgPct, globals.mossvekBonus)),
            [TriggeredAbilityType.MagicResistanceAbility] = Constants((AbilityConstantType.defensePct, traits.magicResistanceDmgReductionPct)),
            [TriggeredAbilityType.MendingMetalRepair] = Constants((AbilityConstantType.hpPct, traits.mendingMetalHp)),
            [TriggeredAbilityType.ThessikExtraAttack] = Constants((AbilityConstantType.extraDmgPct, traits.thessikExtraDmg)),
            [TriggeredAbilityType.Explodes] = Constants((AbilityConstantType.extraDmgPct, traits.explodesDmg)),
            [TriggeredAbilityType.ActOfFaithAbility] = Constants((AbilityConstantType.extraCritChance, globals.actOfFaithExtraCritChance), (AbilityConstantType.extraCritDmgPct, globals.actOfFaithExtraCritDmgPct)),
            [TriggeredAbilityType.LightCover] = Constants((AbilityConstantType.hitsReduction, globals.lightCoverHitReduction)),
            [TriggeredAbilityType.DeathToTheFalseSovereign] = Constants((AbilityConstantType.chance, traits.deathToTheFalseSovereignExtraHitChance)),
            [TriggeredAbilityType.BattleFatigue] = Constants((AbilityConstantType.chance, globals.battleFatigueFleeChance), (AbilityConstantType.chance_2, globals.battleFatigueFleeChanceOverkill)),
            [TriggeredAbilityType.Emplacement] = Constants((AbilityConstantType.damageModifier, traits.emplacementMeleeDmgModifier), (AbilityConstantType.damageModifier_2, traits.emplacementRangedDmgModifier)),
            [TriggeredAbilityType.Daemon] = Constants((AbilityConstantType.blockChance, traits.daemonBlockChance), (AbilityConstantType.blockDmgPct, traits.daemonBlockDamagePercentage)),
            [TriggeredAbilityType.ShadowInTheVoid_AddEffect] = Constants((AbilityConstantType.range, traits.shadowInTheVoidRange), (AbilityConstantType.dmgPct, traits.shadowInTheVoidDmgModifier)),
            [TriggeredAbilityType.PutridExplosion_Ability] = Constants((AbilityConstantType.factionId, traits.putridExplosionFactionId), (AbilityConstantType.extraDmgPct, traits.putridExplosionDmgPct)),
            [TriggeredAbilityType.ContagionsOfOshpel_AddEffect] = Constants((AbilityConstantType.armorReduction, traits.contagionsOfOshpelArmorOneAura), (AbilityConstantType.armorReduction2, traits.contagionsOfOshpelArmorTwoOrMoreAuras)),
            [TriggeredAbilityType.Parry] = Constants((AbilityConstantType.hitsReduction, traits.parryHitReduction)),
            [TriggeredAbilityType.Diminutive] = Constants((AbilityConstantType.hitsReduction, traits.diminutiveHitReduction)),
            [TriggeredAbilityType.Pokka] = Constants((AbilityConstantType.extraHit, traits.pokkaExtraHits)),
            [TriggeredAbilityType.BeastRuckla] = Constants((AbilityConstantType.extraDmgPct, traits.beastRucklaDmgBonus), (AbilityConstantType.blockChance, traits.beastRucklaBlockChance), (AbilityConstantType.blockDmgPct, traits.beastRucklaDmgAsMaxHpPct)),
            [TriggeredAbilityType.CrushingStrike] = Constants((AbilityConstantType.extraDmgPct, traits.crushingStrikeExtraDmgPct)),
            [TriggeredAbilityType.Brem_Camouflage] = Constants((AbilityConstantType.hitsReduction, traits.camouflageHitReduction_1), (AbilityConstantType.hitsReduction_2, traits.camouflageHitReduction_2), (AbilityConstantType.hitsReduction_3, traits.camouflageHitReduction_3)),
            [TriggeredAbilityType.CloseCombatWeakness] = Constants((AbilityConstantType.dmgPctReduction, traits.closeCombatWeaknessMeleeDmgPctReduction), (AbilityConstantType.dmgPctReduction_2, traits.closeCombatWeaknessRangeDmgPctReduction)),
            [TriggeredAbilityType.BulwarkArmour] = Constants((AbilityConstantType.dmgPctReduction, traits.bulwarkArmourDmgReduction), (AbilityConstantType.excludedDamageProfiles, traits.bulwarkArmourExcludedDmgProfiles)),
            [TriggeredAbilityType.BossAdjutant_Old] = Constants((AbilityConstantType.dmgPctReduction, traits.bossAdjutantDmgReductionPct), (AbilityConstantType.dmgPct, traits.bossAdjutantDmgPct)),
            [TriggeredAbilityType.RapidAssault] = Constants((AbilityConstantType.extraDmgPct, traits.rapidAssaultExtraDmgPct)),
            [TriggeredAbilityType.OnToxicDamageAbility] = Constants((AbilityConstantType.chance, globals.toxicDamageContaminationChance)),
            [TriggeredAbilityType.BlessingsOfVarnak] = Constants((AbilityConstantType.extraDmgPct, traits.blessingsOfVarnakExtraDmgPct), (AbilityConstantType.dmgPctReduction, traits.blessingsOfVarnakDmgPctReduction), (AbilityConstantType.nrOfHeroes, traits.blessingsOfVarnakMaxDefeatedUnits)),
            [TriggeredAbilityType.GetStuckIn] = Constants((AbilityConstantType.chance, traits.getStuckInChance), (AbilityConstantType.chance_2, traits.getStuckInChance_2)),
            [TriggeredAbilityType.OnOnScorvDamageAbility] = Constants((AbilityConstantType.extraDmgPct, globals.scorvDamageExtraDmgPct)),
            [TriggeredAbilityType.Ambush] = Constants((AbilityConstantType.unitToSpawn, traits.ambushUnitToSpawn)),
        };
    }

    /// <summary>
    /// Works like the passive table but is keyed by the trait itself, for traits whose numbers are
    /// looked up by trait and not by triggered ability. Here too the trait variables must not be
    /// null.
    /// </summary>
    public static OrderedDictionary<UnitTrait, AbilityConfiguration> LoadTraits(GlobalValuesDTO globals) => new()
    {
        [UnitTrait.HeavyWeapon] = Constants((AbilityConstantType.extraDmgPct, globals.traitVariables.heavyWeaponExtraDmg)),
        [UnitTrait.MartialShurrin] = Constants(
            (AbilityConstantType.dmgReductionPct, globals.traitVariables.martialShurrinDmgReductionPct), (AbilityConstantType.extraDmgPct, globals.traitVariables.martialShurrinExtraDmgPct)),
    };

    /// <summary>
    /// Takes any number of pairs, so an ability with one constant and one with three are written
    /// the same way. Values are typed as object because the global values differ in type; the text
    /// conversion below evens that out. Without pairs the result is an empty configuration.
    /// </summary>
    static AbilityConfiguration Constants(params ReadOnlySpan<(AbilityConstantType Type, object? Value)> constants)
    {
        var configuration = new AbilityConfiguration();
        // The invariant culture keeps the text the same on every device: 0.5 becomes "0.5" even
        // where the system language writes "0,5", which matters to code that parses it back. A
        // null value is stored as an empty string, so its constant type is still added and not
        // left out.
        foreach (var (type, value) in constants) configuration.Add(type, Convert.ToString(value, CultureInfo.InvariantCulture) ?? "");
        return configuration;
    }
}
