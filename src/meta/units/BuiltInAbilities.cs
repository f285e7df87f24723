/*
 * Builds in code the ability configurations that are keyed by triggered ability or by unit trait.
 * Two public factories fill a fresh ordered dictionary per call: the passive one takes values from
 * the global settings and then appends battlefield entries with fixed texts, and the other covers
 * two unit traits. Values reach an AbilityConfiguration as constants, one text for the whole
 * ability, or as variables, a list with texts per level. The lookup of a faction's default summon
 * supplies the last battlefield entries and can also be called from outside.
 */
using KalnBattle;

namespace KalnMeta;

/// <summary>Abilities for which the configuration has no entry: those of the battlefield, of traits and of special battles.</summary>
internal static class BuiltInAbilities
{
    // The values of variables, one text for each level.
    private static readonly List<string> _health = ["100", "120", "130", "140", "150"], _damage = ["10", "20", "30", "40", "50"], _count = ["1", "2", "3", "4", "5"],
        _percent = ["10", "15", "20", "25", "30"], _tens = ["10", "10", "10", "10", "10"];

    /// <summary>
    /// The global values must not be null, because AddNormal reads them at once. A null
    /// traitVariables inside them is allowed.
    /// </summary>
    public static OrderedDictionary<TriggeredAbilityConfigId, AbilityConfiguration> CreatePassive(GlobalValuesDTO globals)
    {
        OrderedDictionary<TriggeredAbilityConfigId, AbilityConfiguration> result = [];
        AddNormal(result, globals);
        // The ordered dictionary enumerates in the order of insertion, so the battlefield entries
        // follow the normal ones. Both groups share one set of keys, and Add throws an
        // ArgumentException if a key from AddNormal comes up again here.
        AddEnvironment(result);
        return result;
    }

    /// <summary>
    /// The result is keyed by the trait itself, so a unit's trait leads to its configuration
    /// without a triggered ability type.
    /// </summary>
    public static OrderedDictionary<UnitTrait, AbilityConfiguration> CreateTraits(GlobalValuesDTO globals)
    {
        // Without trait variables, a new object with its default values takes their place. Both
        // entries are still made, and a caller finds the trait's key in either case.
        TraitVariablesDto traits = globals.traitVariables ?? new();
        // The indexer sets these entries, so a repeated trait would silently replace the earlier
        // one, unlike Add in the passive dictionary. HeavyWeapon hands its one value straight to
        // the constructor, while the trait with two constants goes through Create and is turned
        // into text there.
        return new()
        {
            [UnitTrait.HeavyWeapon] = new(AbilityConstantType.extraDmgPct, traits.heavyWeaponExtraDmg),
            [UnitTrait.MartialShurrin] = Create(
                (AbilityConstantType.dmgReductionPct, traits.martialShurrinDmgReductionPct), (AbilityConstantType.extraDmgPct, traits.martialShurrinExtraDmgPct)),
        };
    }

    /// <summary>
    /// The values are typed as object so that numbers and texts can stand in one call. The span is
    /// only read inside the loop, since it may point to the caller's stack and cannot be stored.
    /// </summary>
    private static AbilityConfiguration Create(params ReadOnlySpan<(AbilityConstantType Constant, object Value)> constants)
    {
        AbilityConfiguration configuration = new();
        // Invariant formatting keeps the text independent of the player's system language: 12.5
        // becomes "12.5" even where the local decimal sign is a comma. Code that parses these
        // texts must use the invariant culture too.
        foreach (var (constant, value) in constants) configuration.Add(constant, FormattableString.Invariant($"{value}"));
        return configuration;
    }

    /// <summary>
    /// Ties each ability to between one and three constants. An ability's logic finds a value by
    /// the constant's name, so choosing another constant here means changing the reader as well.
    /// </summary>
    private static void AddNormal(OrderedDictionary<TriggeredAbilityConfigId, AbilityConfiguration> result, GlobalValuesDTO globals)
    {
        TraitVariablesDto traits = globals.traitVariables ?? new();
        // The setting is negated: a shrubBonus of 30 is stored as "-30". The swamp entry does the
        // same, while the spider web and dry bush bonuses keep the sign they have in the settings,
        // so check the sign before copying one of these lines.
        Add(TriggeredAbilityType.ShrubDefenseBonus, (AbilityConstantType.DefenseBonus, -globals.shrubBonus));
        Add(TriggeredAbilityType.FirstAidHeal, (AbilityConstantType.HealPercentage, globals.firstAidRecovery));
        Add(TriggeredAbilityType.EnvFireTileDamage, (AbilityConstantType.hpPct, globals.fireDmgPct));
        Add(TriggeredAbilityType.VinesTileDamage, (AbilityConstantType.hpPct, globals.vinesDmgPct));
        // This entry carries a defense value, negated like that of the shrub, although the
        // ability's name speaks of movement.
        Add(TriggeredAbilityType.SwampBlockMovement, (AbilityConstantType.DefenseBonus, -globals.swampBonus));
        Add(TriggeredAbilityType.BleedingDamage, (AbilityConstantType.hpPct, globals.bleedingDmgPct));
        Add(TriggeredAbilityType.SpiderWebDefenseBonus, (AbilityConstantType.DefenseBonus, globals.spiderWebBonus));
        Add(TriggeredAbilityType.PolearmAbility, (AbilityConstantType.attackBonus, globals.polearmBonus));
        Add(TriggeredAbilityType.SturdyAbility, (AbilityConstantType.DefenseBonus, globals.sturdyRangedBonus));
        Add(TriggeredAbilityType.DryBushDefenseBonus, (AbilityConstantType.DefenseBonus, globals.dryBushBonus));
        Add(TriggeredAbilityType.DryBushFireSpread, (AbilityConstantType.spreadProbability, globals.dryBushFireSpreadProbability));
        Add(TriggeredAbilityType.LooterAbility, (AbilityConstantType.lootMultiplierIncreasePct, globals.lootMultiplierIncreasePct));
        Add(TriggeredAbilityType.TerrifyingAbility, (AbilityConstantType.defensePct, globals.terrifyingBonus));
        Add(TriggeredAbilityType.NightVisionAbility, (AbilityConstantType.extraDmgPct, globals.nightVisionBonus));
        Add(TriggeredAbilityType.MossvekAbility, (AbilityConstantType.extraDmgPct, globals.mossvekBonus));
        // The damage reduction is stored under defensePct, not under dmgPctReduction as for
        // BulwarkArmour or CloseCombatWeakness. A reader that looks for the other name will not
        // find it.
        Add(TriggeredAbilityType.MagicResistanceAbility, (AbilityConstantType.defensePct, traits.magicResistanceDmgReductionPct));
        Add(TriggeredAbilityType.MendingMetalRepair, (AbilityConstantType.hpPct, traits.mendingMetalHp));
        Add(TriggeredAbilityType.ThessikExtraAttack, (AbilityConstantType.extraDmgPct, traits.thessikExtraDmg));
        Add(TriggeredAbilityType.Explodes, (AbilityConstantType.extraDmgPct, traits.explodesDmg));
        Add(
            TriggeredAbilityType.ActOfFaithAbility, (AbilityConstantType.extraCritChance, globals.actOfFaithExtraCritChance), (AbilityConstantType.extraCritDmgPct, globals.actOfFaithExtraCritDmgPct));
        Add(TriggeredAbilityType.LightCover, (AbilityConstantType.hitsReduction, globals.lightCoverHitReduction));
        Add(TriggeredAbilityType.DeathToTheFalseSovereign, (AbilityConstantType.chance, traits.deathToTheFalseSovereignExtraHitChance));
        // Where an ability needs two values of the same kind, the second goes under the constant
        // with the suffix _2. Here the plain chance is the ordinary one and chance_2 the one for
        // overkill, so swapping them would compile but exchange the two cases.
        Add(
            TriggeredAbilityType.BattleFatigue, (AbilityConstantType.chance, globals.battleFatigueFleeChance), (AbilityConstantType.chance_2, globals.battleFatigueFleeChanceOverkill));
        // Melee takes the plain constant and ranged the one with _2, the same order as in
        // CloseCombatWeakness below.
        Add(
            TriggeredAbilityType.Emplacement, (AbilityConstantType.damageModifier, traits.emplacementMeleeDmgModifier), (AbilityConstantType.damageModifier_2, traits.emplacementRangedDmgModifier));
        Add(
            TriggeredAbilityType.Daemon, (AbilityConstantType.blockChance, traits.daemonBlockChance), (AbilityConstantType.blockDmgPct, traits.daemonBlockDamagePercentage));
        Add(
            TriggeredAbilityType.ShadowInTheVoid_AddEffect, (AbilityConstantType.range, traits.shadowInTheVoidRange), (AbilityConstantType.dmgPct, traits.shadowInTheVoidDmgModifier));
        // The tuple's value is a non-null object, so a null id is replaced before it gets there.
        // The constant is therefore present even when the settings name no faction; the profiles
        // of BulwarkArmour and the unit of Ambush are handled alike.
        Add(
            TriggeredAbilityType.PutridExplosion_Ability, (AbilityConstantType.factionId, traits.putridExplosionFactionId ?? ""), (AbilityConstantType.extraDmgPct, traits.putridExplosionDmgPct));
        // The first constant holds the reduction for one aura and the second that for two or more.
        // Note that the second is spelled armorReduction2, without the underscore that the other
        // numbered constants have.
        Add(
            TriggeredAbilityType.ContagionsOfOshpel_AddEffect, (AbilityConstantType.armorReduction, traits.contagionsOfOshpelArmorOneAura),
            (AbilityConstantType.armorReduction2, traits.contagionsOfOshpelArmorTwoOrMoreAuras));
        Add(TriggeredAbilityType.Parry, (AbilityConstantType.hitsReduction, traits.parryHitReduction));
        Add(TriggeredAbilityType.Diminutive, (AbilityConstantType.hitsReduction, traits.diminutiveHitReduction));
        Add(TriggeredAbilityType.Pokka, (AbilityConstantType.extraHit, traits.pokkaExtraHits));
        // The last value comes from a setting expressed as a percentage of maximum health but is
        // stored under blockDmgPct, the constant that Daemon also uses for its block damage.
        Add(
            TriggeredAbilityType.BeastRuckla, (AbilityConstantType.extraDmgPct, traits.beastRucklaDmgBonus), (AbilityConstantType.blockChance, traits.beastRucklaBlockChance),
            (AbilityConstantType.blockDmgPct, traits.beastRucklaDmgAsMaxHpPct));
        Add(TriggeredAbilityType.CrushingStrike, (AbilityConstantType.extraDmgPct, traits.crushingStrikeExtraDmgPct));
        // The numbering shifts between source and target: the setting ending in _1 goes to the
        // constant without a suffix, while _2 and _3 keep their numbers.
        Add(
            TriggeredAbilityType.Brem_Camouflage, (AbilityConstantType.hitsReduction, traits.camouflageHitReduction_1), (AbilityConstantType.hitsReduction_2, traits.camouflageHitReduction_2),
            (AbilityConstantType.hitsReduction_3, traits.camouflageHitReduction_3));
        Add(
            TriggeredAbilityType.CloseCombatWeakness, (AbilityConstantType.dmgPctReduction, traits.closeCombatWeaknessMeleeDmgPctReduction),
            (AbilityConstantType.dmgPctReduction_2, traits.closeCombatWeaknessRangeDmgPctReduction));
        Add(
            TriggeredAbilityType.BulwarkArmour, (AbilityConstantType.dmgPctReduction, traits.bulwarkArmourDmgReduction), (AbilityConstantType.excludedDamageProfiles, traits.bulwarkArmourExcludedDmgProfiles ?? ""));
        Add(
            TriggeredAbilityType.BossAdjutant_Old, (AbilityConstantType.dmgPctReduction, traits.bossAdjutantDmgReductionPct), (AbilityConstantType.dmgPct, traits.bossAdjutantDmgPct));
        Add(TriggeredAbilityType.RapidAssault, (AbilityConstantType.extraDmgPct, traits.rapidAssaultExtraDmgPct));
        Add(TriggeredAbilityType.OnToxicDamageAbility, (AbilityConstantType.chance, globals.toxicDamageContaminationChance));
        // nrOfHeroes receives the maximum number of defeated units here, so it acts as a limit
        // taken from the settings and not as a count of the heroes present.
        Add(
            TriggeredAbilityType.BlessingsOfVarnak, (AbilityConstantType.extraDmgPct, traits.blessingsOfVarnakExtraDmgPct), (AbilityConstantType.dmgPctReduction, traits.blessingsOfVarnakDmgPctReduction),
            (AbilityConstantType.nrOfHeroes, traits.blessingsOfVarnakMaxDefeatedUnits));
        Add(TriggeredAbilityType.GetStuckIn, (AbilityConstantType.chance, traits.getStuckInChance), (AbilityConstantType.chance_2, traits.getStuckInChance_2));
        Add(TriggeredAbilityType.OnOnScorvDamageAbility, (AbilityConstantType.extraDmgPct, globals.scorvDamageExtraDmgPct));
        Add(TriggeredAbilityType.Ambush, (AbilityConstantType.unitToSpawn, traits.ambushUnitToSpawn ?? ""));

        // Captures the result dictionary, so the calls above need only name the type and its
        // constants. The bare type is converted implicitly to a TriggeredAbilityConfigId, without
        // the extra name that some battlefield entries add.
        void Add(TriggeredAbilityType type, params ReadOnlySpan<(AbilityConstantType, object)> constants) => result.Add(type, Create(constants));
    }

    /// <summary>
    /// Uses no global values: the numbers are fixed here. Many entries pass on the same shared list
    /// objects, so treat those lists as read-only; to give one ability other values, pass it a list
    /// of its own instead of editing a shared one.
    /// </summary>
    private static void AddEnvironment(OrderedDictionary<TriggeredAbilityConfigId, AbilityConfiguration> result)
    {
        // In each of these calls the first list holds constants and the second variables, and
        // either may be empty. This shield has the same strength at all levels, so it needs no
        // variables.
        Add(
            TriggeredAbilityType.EnvCapturePointShield,
            [(AbilityConstantType.shieldPct, "50"), (AbilityConstantType.nrOfRounds, "1")],
            []);
        Add(
            TriggeredAbilityType.EnvDefenderHealthBuff,
            [],
            [(AbilityVariableType.hpPct, _percent)]);
        Add(
            TriggeredAbilityType.EnvDefenderHealthBuff2,
            [],
            [(AbilityVariableType.hpPct, _percent)]);
        // Both variables use the same list, so armor and damage rise together, from "10" in the
        // first position to "30" in the fifth.
        Add(
            TriggeredAbilityType.EnvFortified,
            [],
            [(AbilityVariableType.extraArmorPct, _percent), (AbilityVariableType.extraDmgPct, _percent)]);
        // The lists of one ability may differ in length: the health percentage has a single text,
        // while the number of projectiles has five, "1" to "5". Code that reads them must not
        // assume that a position valid in one list exists in the other.
        Add(
            TriggeredAbilityType.EnvArtillerySupport,
            [],
            [(AbilityVariableType.hpPct, ["10"]), (AbilityVariableType.nrOfProjectiles, _count)]);
        Add(
            TriggeredAbilityType.EnvFlakFire,
            [],
            [(AbilityVariableType.hpPct, ["10"]), (AbilityVariableType.nrOfAttacks, _count)]);
        Add(
            TriggeredAbilityType.EnvArmourSupplies,
            [],
            [(AbilityVariableType.extraArmorPct, ["10"])]);
        // Minimum and maximum damage share one list, so they are equal at each position, for
        // example "3" and "3" in the third. The hit has no spread unless one of them gets a
        // different list.
        Add(
            TriggeredAbilityType.EnvValkyrieStrike,
            [],
            [(AbilityVariableType.nrOfHits, ["1"]), (AbilityVariableType.minDmg, _count), (AbilityVariableType.maxDmg, _count)]);
        Add(
            TriggeredAbilityType.EnvStartProtection,
            [(AbilityConstantType.shieldHp, "500")],
            []);
        Add(
            TriggeredAbilityType.EnvEndBombardment,
            [(AbilityConstantType.nrOfRounds, "6"), (AbilityConstantType.healthPct, "30")],
            []);
        // Armor takes its texts from the damage list, so a summon with damage "30" also has armor
        // "30". Changing that list would therefore shift both.
        Add(
            TriggeredAbilityType.EnvHeraldsOfDoom,
            [(AbilityConstantType.unitId, "crevalSmnVanquisher")],
            [(AbilityVariableType.nrOfSummons, ["1"]), (AbilityVariableType.summonHp, _health), (AbilityVariableType.summonDmg, _damage), (AbilityVariableType.summonArmor, _damage),
                (AbilityVariableType.summonAbilityLevel, _count)]);
        Add(
            TriggeredAbilityType.EnvGarrison,
            [(AbilityConstantType.unitId, "belvoraSmnGuardsman")],
            [(AbilityVariableType.nrOfSummons, ["1"]), (AbilityVariableType.summonHp, _health), (AbilityVariableType.summonDmg, _damage), (AbilityVariableType.summonArmor, _damage),
                (AbilityVariableType.summonAbilityLevel, _count)]);
        // The suffixes link the groups: the unit in unitId_2 belongs to summonHp_2, summonDmg_2
        // and summonArmor_2. A further unit needs an id and all three variables.
        Add(
            TriggeredAbilityType.EnvThinVeil,
            [(AbilityConstantType.unitId, "nhorvSmnGoreblade"), (AbilityConstantType.unitId_2, "azvarSmnVioletHorror"), (AbilityConstantType.unitId_3, "azvarSmnScreamer"), (AbilityConstantType.extraDmgPct, "20")],
            [(AbilityVariableType.summonHp, _health), (AbilityVariableType.summonHp_2, _health), (AbilityVariableType.summonHp_3, _health), (AbilityVariableType.summonDmg, _damage),
                (AbilityVariableType.summonDmg_2, _damage), (AbilityVariableType.summonDmg_3, _damage), (AbilityVariableType.summonArmor, _damage), (AbilityVariableType.summonArmor_2, _damage),
                (AbilityVariableType.summonArmor_3, _damage)]);
        Add(
            TriggeredAbilityType.EnhancementLifeSteal,
            [(AbilityConstantType.hpPct, "20")],
            []);
        Add(
            TriggeredAbilityType.EnhancementHitBoost,
            [(AbilityConstantType.extraHits, "2")],
            []);
        Add(
            TriggeredAbilityType.EnhancementSummonJester,
            [(AbilityConstantType.unitId, "belvoraSmnGuardsman"), (AbilityConstantType.nrOfSummons, "2")],
            [(AbilityVariableType.summonHp, _health), (AbilityVariableType.summonDmg, _damage), (AbilityVariableType.summonArmor, _damage)]);
        Add(
            TriggeredAbilityType.EnhancementSummonHavoc,
            [(AbilityConstantType.unitId, "nhorvNpc4Havoc"), (AbilityConstantType.nrOfSummons, "2")],
            [(AbilityVariableType.summonHp, _health), (AbilityVariableType.summonDmg, _damage), (AbilityVariableType.summonArmor, _damage)]);
        Add(
            TriggeredAbilityType.EnvDovozSmash,
            [(AbilityConstantType.unitId, "grukksNpc7Dovoz"), (AbilityConstantType.nrOfSummons, "2"), (AbilityConstantType.nrOfSummons_2, "2")],
            [(AbilityVariableType.summonHp, _health), (AbilityVariableType.summonDmg, _damage), (AbilityVariableType.summonArmor, _damage)]);
        // The second part of the key, "VoidSurge", separates this variant from others of the same
        // type. nrOfUnitIds must agree with the ids listed, four here, and each id has its own
        // group of seven spawn variables, which makes 28. Armor uses the small list from "1" to
        // "5", and the critical and block values stay at "10" throughout.
        Add(
            new(TriggeredAbilityType.EnvAllyAndEnemyNpcs, "VoidSurge"),
            [(AbilityConstantType.unitId, "nhorvSmnGorebladeHSE"), (AbilityConstantType.unitId_2, "azvarSmnVioletHorrorHSE"), (AbilityConstantType.unitId_3, "azvarSmnAzureHorrorHSE"),
                (AbilityConstantType.unitId_4, "azvarSmnScreamerHSE"), (AbilityConstantType.nrOfUnitIds, "4"), (AbilityConstantType.nrOfUnits, "2"), (AbilityConstantType.nrOfUnits_2, "2")],
            [(AbilityVariableType.spawnHp, _health), (AbilityVariableType.spawnDmg, _damage), (AbilityVariableType.spawnArmor, _count), (AbilityVariableType.spawnCritChance, _tens),
                (AbilityVariableType.spawnCritDmg, _tens), (AbilityVariableType.spawnBlockChance, _tens), (AbilityVariableType.spawnBlockDmg, _tens), (AbilityVariableType.spawnHp_2, _health),
                (AbilityVariableType.spawnDmg_2, _damage), (AbilityVariableType.spawnArmor_2, _count), (AbilityVariableType.spawnCritChance_2, _tens), (AbilityVariableType.spawnCritDmg_2, _tens),
                (AbilityVariableType.spawnBlockChance_2, _tens), (AbilityVariableType.spawnBlockDmg_2, _tens), (AbilityVariableType.spawnHp_3, _health), (AbilityVariableType.spawnDmg_3, _damage),
                (AbilityVariableType.spawnArmor_3, _count), (AbilityVariableType.spawnCritChance_3, _tens), (AbilityVariableType.spawnCritDmg_3, _tens), (AbilityVariableType.spawnBlockChance_3, _tens),
                (AbilityVariableType.spawnBlockDmg_3, _tens), (AbilityVariableType.spawnHp_4, _health), (AbilityVariableType.spawnDmg_4, _damage), (AbilityVariableType.spawnArmor_4, _count),
                (AbilityVariableType.spawnCritChance_4, _tens), (AbilityVariableType.spawnCritDmg_4, _tens), (AbilityVariableType.spawnBlockChance_4, _tens), (AbilityVariableType.spawnBlockDmg_4, _tens)]);
        Add(
            TriggeredAbilityType.EnhancementRegeneration,
            [(AbilityConstantType.hpPct, "10")],
            []);
        // Goes through all members of the enum, so a new faction gets an entry without a change
        // here, with the fallback unit until the lookup below names one.
        foreach (UnitFaction faction in Enum.GetValues<UnitFaction>())
        {
            // The faction's member name becomes the second part of the key, which keeps the
            // entries apart. Renaming an enum member therefore changes the key under which its
            // summon is found. The id of the summoned unit need not begin like the faction's name:
            // Umbrathi gets "sarmaSmnEliminator".
            Add(
                new(TriggeredAbilityType.EnvFactionSummons, faction.ToString()),
                [(AbilityConstantType.nrOfSummons, "2"), (AbilityConstantType.unitId, GetDefaultFactionSummon(faction))],
                [(AbilityVariableType.summonHp, _health), (AbilityVariableType.summonDmg, _damage), (AbilityVariableType.summonArmor, _damage)]);
        }

        // Accepts a full config id, so that both a bare type and a type with a name can be passed.
        // The values are already texts and need no formatting, unlike those that go through
        // Create.
        void Add(
            TriggeredAbilityConfigId id, ReadOnlySpan<(AbilityConstantType, string)> constants, ReadOnlySpan<(AbilityVariableType, List<string>)> variables)
        {
            AbilityConfiguration configuration = new();
            foreach (var (constant, value) in constants) configuration.Add(constant, value);
            foreach (var (variable, levels) in variables) configuration.Add(variable, levels);
            result.Add(id, configuration);
        }
    }

    /// <summary>The unit that a faction summons when the configuration names none.</summary>
    public static string GetDefaultFactionSummon(UnitFaction faction) => faction switch
    {
        UnitFaction.Sarmanites => "sarmaSmnHeavyVanquisher",
        UnitFaction.Mirellan => "belvoraSmnGuardsman",
        UnitFaction.BelvoraOrdovar => "belvoraSmnMortar",
        UnitFaction.Nhorvane => "nhorvSmnBulwark",
        UnitFaction.Skorrani => "skorrSmnUmbrishot",
        UnitFaction.Sylvarin => "aveshiSmnJester",
        UnitFaction.Umbrathi => "sarmaSmnEliminator",
        UnitFaction.Azvarene => "azvarSmnRunedGuard",
        UnitFaction.Vharrids => "vharrSmnSkitterling",
        UnitFaction.Vessikors => "vessikSmnNeophyte",
        UnitFaction.HierantFerranthis => "ferrantSmnVoltacant",
        UnitFaction.Gorrumine => "nhorvSmnGoreblade",
        _ => "kelvarInitiate",
    };
}
