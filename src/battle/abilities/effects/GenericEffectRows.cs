/*
 * Links effect types to factories of shared effect classes, for effects that differ only in their
 * arguments. AddTo first walks the list of plain stat modifiers, later the list of pure marks, and
 * adds the remaining types row by row. The rows vary in the source ability, a flag or a
 * configuration key. Each factory is a lambda, so adding a row creates no effect; an object comes
 * into being when the factory is called.
 */
namespace KalnBattle;

/// <summary>Effects without a class of their own. They use shared classes with different arguments.</summary>
internal sealed class GenericEffectRows : IRegistrationRows
{
    /// <summary>
    /// Holds the types for which StaticStatModifierEffect works with its default arguments. A type
    /// that needs a source ability or canBeImmuneTo gets a row of its own in AddTo instead, and
    /// should not stay in this list as well, or it would be added twice.
    /// </summary>
    private static readonly EffectType[] _statModifiers =
    [
        EffectType.StatModifier, EffectType.InspiringPresence_ExtraDmg, EffectType.TakeThis_ExtraDmg, EffectType.RoyalFanfare_ExtraDmg,
        EffectType.RoyalFanfare_ExtraCritChance, EffectType.RoyalFanfare_ExtraBlockChance, EffectType.HornOfDespair_ExtraDmg,
        EffectType.HornOfDespair_DmgReduction, EffectType.SupplyCrate_ExtraHp, EffectType.SupplyCrate_ExtraArmor, EffectType.SupplyCrate_ExtraDmg,
        EffectType.Test_StaticStatModifier, EffectType.MightOfHeroes_ExtraHits, EffectType.MightOfHeroes_ExtraDamage,
        EffectType.MightOfHeroes_ExtraArmor, EffectType.InescapableDeath_HitsReduction, EffectType.HeadClaimer_ExtraDamage,
        EffectType.HeadClaimer_ExtraHits, EffectType.Catalyst_ExtraArmor_Effect, EffectType.Catalyst_ExtraBlockDamage_Effect,
        EffectType.Catalyst_ExtraBlockChance_Effect, EffectType.CrusadeOfWrath_ExtraDamage, EffectType.CrusadeOfWrath_ExtraPierce,
        EffectType.AdaptiveToxins, EffectType.Hurrok_ExtraMovement, EffectType.EarlyWarningOverride_HitReduction,
        EffectType.FiringPosition_HitReduction, EffectType.DaGreatHurrok_ExtraMovment, EffectType.FightingRetreatDmgReduction,
        EffectType.SereneUnifierZephyrsGrace, EffectType.SereneUnifierStormOfFire, EffectType.AnvilShield_AdditionalBlock, EffectType.AdrenalSurge,
        EffectType.RealityUnbound_Movement, EffectType.RealityUnbound_Range, EffectType.RealityUnbound_ExtraMaxDamage,
        EffectType.RapidAssault_Movement, EffectType.UnbreakableDuty_Health, EffectType.UnbreakableDuty_Damage,
        EffectType.TrophyTaker_ExtraCritChance, EffectType.EnvFortifiedArmourBuff, EffectType.EnvFortifiedDmgBuff,
        EffectType.DaemonicOrdnance_ExtraCritChance, EffectType.BlackRage_ExtraMove, EffectType.EnvSurvivalStatBoost_Damage,
        EffectType.EnvSurvivalStatBoost_Health, EffectType.ShroudPsalm_Armor, EffectType.TemporaryStatModifier,
    ];

    /// <summary>Effects that do nothing but mark their owner for other abilities.</summary>
    private static readonly EffectType[] _marks =
    [
        EffectType.Burrowers_Hidden, EffectType.IgnoreBattleFatigue, EffectType.BreathOfSilence_StartPosition,
        EffectType.CloseCombatWeakness_StartedTurnAdjacentToEnemy, EffectType.SuppressCloseCombatWeakness,
        EffectType.SuppressRangeCloseCombatWeakness, EffectType.Lumivex_Visual,
        EffectType.SereneUnifierSenseOfStone_Visual, EffectType.SereneUnifierZephyrsGrace_Visual, EffectType.SereneUnifierStormOfFire_Visual,
        EffectType.FlarretsStrike_AlreadyUsedTile, EffectType.ZudedoRuDava_MaxOutDamage, EffectType.Ice_extraCritDmg,
        EffectType.FieldsOfFire_Triggered,
        EffectType.WeakerRearArmourOwner, EffectType.TheWildHost_DealtDamage,
        EffectType.VuzarAzevEzaduZadirEraRurez_Cooldown, EffectType.IgnoreUsedAbilityInOverwatch, EffectType.WrathfulDevotionKilled_Visual,
        EffectType.WrathfulDevotionTeleported_Visual, EffectType.BioMinefield_Target,
        EffectType.GazeOfOstrevan_Engaged, EffectType.ImpossibleForm_Visual, EffectType.Clone, EffectType.EnvValkyrieStrike, EffectType.Clone_Child,
        EffectType.Ambush_CanResurrect, EffectType.EnvEndBombardment,
    ];

    /// <summary>
    /// Only fills the given registrations. A new effect without its own class needs an entry in one
    /// of the two lists or a row here, with the class and arguments that match its behaviour.
    /// </summary>
    public void AddTo(Registrations registrations)
    {
        // The type serves only as the key and is not passed to the constructor, so nothing in this
        // call says which stat changes or by how much. The effect has to find that out elsewhere.
        foreach (var type in _statModifiers) registrations.Add(type, () => new StaticStatModifierEffect());
        // This armour reduction and the next two set canBeImmuneTo, which is why they can't join
        // the list above, whose loop passes no arguments.
        registrations.Add(EffectType.HeraldOfTheApocalypse_ArmorReduction, () => new StaticStatModifierEffect(canBeImmuneTo: true));
        registrations.Add(EffectType.KanOpener_ReduceArmor, () => new StaticStatModifierEffect(canBeImmuneTo: true));
        // Needs both arguments: the source ability and the immunity flag. The two rows before it
        // name no ability.
        registrations.Add(EffectType.PowerTrip_ReduceArmor, () => new StaticStatModifierEffect(TriggeredAbilityType.PowerTrip, canBeImmuneTo: true));
        // Here and in the next row only the source ability is given, so immunity stays at its
        // default. The ability may be a triggered one, as here, or an active one, as for
        // CorranditeGreatsword.
        registrations.Add(EffectType.EnhancementHitBoost_Effect, () => new StaticStatModifierEffect(TriggeredAbilityType.EnhancementHitBoost));
        registrations.Add(EffectType.CorranditeGreatsword_StrikeHitReduction, () => new StaticStatModifierEffect(ActiveAbilityType.CorranditeGreatsword));

        // A mark gets its meaning from the code that asks for it. GhostEffect, for example, does
        // not revive a unit that already has its done mark. Removing a type from the list can
        // therefore change abilities that never create the effect themselves.
        foreach (var type in _marks) registrations.Add(type, () => new NoneEffect());
        // From here on the marks are tied to a source ability. The loop above passes none, so
        // these can't move into _marks without losing that link.
        registrations.Add(EffectType.EnvDefenderHealthBuff2, () => new NoneEffect(TriggeredAbilityType.EnvDefenderHealthBuff2));
        registrations.Add(EffectType.SynapticImperative_RevivedEffect, () => new NoneEffect(TriggeredAbilityType.SynapticImperative));
        registrations.Add(EffectType.TimeFlux_Revive_Done, () => new NoneEffect(TriggeredAbilityType.TimeFlux));
        registrations.Add(EffectType.GunnersKillOnSight_MarkedTile, () => new NoneEffect(ActiveAbilityType.GunnersKillOnSight));
        registrations.Add(EffectType.GunnersKillOnSight, () => new NoneEffect(ActiveAbilityType.GunnersKillOnSight));
        registrations.Add(EffectType.Skullsmasher_StunEffect, () => new NoneEffect(TriggeredAbilityType.Skullsmasher));
        registrations.Add(EffectType.TheBetrayer, () => new NoneEffect(TriggeredAbilityType.TheBetrayer));
        registrations.Add(EffectType.EchoesFromTheVoid_Revive_Done, () => new NoneEffect(TriggeredAbilityType.EchoesFromTheVoid));
        registrations.Add(EffectType.EnvDefenderHealthBuff, () => new NoneEffect(TriggeredAbilityType.EnvDefenderHealthBuff));
        registrations.Add(EffectType.MomentShackle_Attack, () => new NoneEffect(ActiveAbilityType.MomentShackle));
        // The strike and the sweep are separate marks of one ability, so other code can tell which
        // of the two is meant. The hit reduction of the strike is a stat modifier and has its row
        // further up.
        registrations.Add(EffectType.CorranditeGreatswordStrike, () => new NoneEffect(ActiveAbilityType.CorranditeGreatsword));
        registrations.Add(EffectType.CorranditeGreatswordSweep, () => new NoneEffect(ActiveAbilityType.CorranditeGreatsword));

        // Each cause of blocked movement has its own type although the class is the same. That
        // lets code look for or remove the block of one cause, such as a taunt, without naming the
        // others.
        registrations.Add(EffectType.Taunted_BlockMovement, () => new BlockUnitMovementBondEffect());
        registrations.Add(EffectType.PinDown_BlockMovement, () => new BlockUnitMovementBondEffect());
        registrations.Add(EffectType.Incapacitated_BlockMovement, () => new BlockUnitMovementBondEffect());
        registrations.Add(EffectType.IceElementalBond_BlockMovement, () => new BlockUnitMovementBondEffect());
        // The only movement block with an argument: it passes UnitAffinity.Green, while the others
        // rely on the default.
        registrations.Add(EffectType.Vines_BlockMovement, () => new BlockUnitMovementBondEffect(UnitAffinity.Green));
        registrations.Add(EffectType.PrecisionShot_BlockMovement, () => new BlockUnitMovementBondEffect());
        // The flag decides whether the normal attack is blocked along with the active abilities.
        // With false, a taunted unit loses its abilities but can still attack; with true, as for
        // Incapacitated_BlockAbility in the next row, the normal attack is blocked too.
        registrations.Add(EffectType.Taunted_CantUseAbility, () => new BlockActiveAbilityEffect(includeNormalAttack: false));
        registrations.Add(EffectType.Incapacitated_BlockAbility, () => new BlockActiveAbilityEffect(includeNormalAttack: true));
        registrations.Add(EffectType.IceElementalBond_BlockAttack, () => new BlockActiveAbilityEffect(includeNormalAttack: true));
        registrations.Add(EffectType.RapidFire_BlockAbilities, () => new BlockActiveAbilityEffect(includeNormalAttack: false));
        registrations.Add(EffectType.Stunned_CantUseAbility, () => new BlockActiveAbilityEffect(includeNormalAttack: false));
        registrations.Add(EffectType.AdaptiveStrategy_DmgOverride, () => new StatOverrideEffect(isModifiable: true));
        // The only override here that is not modifiable: the movement value set for a stunned unit
        // is meant to stand as it is. The damage overrides around it use true, so modifiers can
        // still act on the overriding value.
        registrations.Add(EffectType.Stunned_MovementOverride, () => new StatOverrideEffect(isModifiable: false));
        registrations.Add(EffectType.AttemptedPossession_DmgOverride, () => new StatOverrideEffect(isModifiable: true));
        registrations.Add(EffectType.GalvanicField_DmgOverride, () => new StatOverrideEffect(isModifiable: true));
        registrations.Add(EffectType.TemporaryStatOverride, () => new StatOverrideEffect(isModifiable: true));
        registrations.Add(EffectType.Daemon_ExtraBlock, () => new MultiValueStatEntryEffect());
        registrations.Add(EffectType.BeastRuckla_ExtraBlock, () => new MultiValueStatEntryEffect());

        // The key and the flag belong together. dmgPct and healthPct are percentages and need
        // isMultiply: true, while extraHit is a plain number and leaves the flag out. A dmgPct of
        // 20 without the flag would be treated as 20 points and not as 20 percent.
        registrations.Add(EffectType.PowerUp_Damage, () => new PowerUp_Effect(TriggeredAbilityType.PowerUp_Damage, AbilityConstantType.dmgPct, isMultiply: true));
        registrations.Add(EffectType.PowerUp_Hits, () => new PowerUp_Effect(TriggeredAbilityType.PowerUp_Hits, AbilityConstantType.extraHit));
        registrations.Add(EffectType.PowerUp_MeleeHits, () => new PowerUp_Effect(TriggeredAbilityType.PowerUp_MeleeHits, AbilityConstantType.extraHit));
        registrations.Add(EffectType.PowerUp_Health, () => new PowerUp_Effect(TriggeredAbilityType.PowerUp_Health, AbilityConstantType.healthPct, isMultiply: true));
        // Armour has a class of its own without arguments, so its key and way of calculating can't
        // be changed in this row as they can for the other power-ups.
        registrations.Add(EffectType.PowerUp_Armor, () => new PowerUp_ArmorEffect());
        // The second argument names the ability variable that gives the amount, so one ability can
        // feed several stats: TwistedScience has hp and extraDmg, MomentShackle blockChance and
        // blockDmg. FirstAmongTraitors_ExtraDmgEffect derives from the same class and narrows its
        // targets.
        registrations.Add(EffectType.TwistedScience_ExtraHp, () => new DynamicStatModifierEffect(TriggeredAbilityType.TwistedScience, AbilityVariableType.hp));
        registrations.Add(EffectType.TwistedScience_ExtraDmg, () => new DynamicStatModifierEffect(TriggeredAbilityType.TwistedScience, AbilityVariableType.extraDmg));
        registrations.Add(EffectType.MomentShackle_ExtraBlockChance, () => new DynamicStatModifierEffect(ActiveAbilityType.MomentShackle, AbilityVariableType.blockChance));
        registrations.Add(EffectType.MomentShackle_ExtraBlockDamage, () => new DynamicStatModifierEffect(ActiveAbilityType.MomentShackle, AbilityVariableType.blockDmg));
        // The ability is the only argument in these three rows, so the number of extra projectiles
        // is not set here.
        registrations.Add(EffectType.RocketBarrage_ExtraProjectiles, () => new AbilityModificationEffect(ActiveAbilityType.RocketBarrage));
        registrations.Add(EffectType.Zinger_ExtraProjectiles, () => new AbilityModificationEffect(TriggeredAbilityType.Zinger));
        registrations.Add(EffectType.VolatileRockets_ExtraProjectiles, () => new AbilityModificationEffect(TriggeredAbilityType.VolatileRockets));

        registrations.Add(EffectType.Taunted_OnlySpecificTargets, () => new TauntedEffect());
        // The taunt receives the types of the extra damage and damage reduction effects, which the
        // next two rows register. The three rows must stay in step: if one of those types is
        // dropped or replaced, the arguments here have to change too.
        registrations.Add(EffectType.Duel_Taunt, () => new DuelTauntEffect(ActiveAbilityType.Duel, EffectType.Duel_ExtraDmg, EffectType.Duel_DmgReduction));
        registrations.Add(EffectType.Duel_ExtraDmg, () => new DuelExtraDmgEffect(ActiveAbilityType.Duel));
        registrations.Add(EffectType.Duel_DmgReduction, () => new DuelDmgReductionEffect(ActiveAbilityType.Duel));
        registrations.Add(EffectType.BirdClaw_CounterAttack, () => new BirdClawMeleeCounterAttackEffect());
        registrations.Add(EffectType.Electrified_CounterAttack, () => new ElectrifiedMeleeCounterAttackEffect());
        registrations.Add(EffectType.ForcedInMelee, () => new TemporaryEffect());

        registrations.Add(EffectType.Test_PositiveUnitEffect, () => new TestPositiveUnitEffect());
        registrations.Add(EffectType.Test_NegativeUnitEffect, () => new TestNegativeUnitEffect());
        // One class covers both kinds of hit. The next row passes None for a hit without a damage
        // type, the same value that ConfiguredHitsEffect falls back to when no profile is
        // configured.
        registrations.Add(EffectType.Test_AdditionalHit, () => new Test_AdditionalHitEffect(DamageProfileType.Physical));
        registrations.Add(EffectType.Test_TypelessAdditionalHit, () => new Test_AdditionalHitEffect(DamageProfileType.None));
        // The two types differ only in their configuration key, so two multipliers with separate
        // values can be used side by side.
        registrations.Add(EffectType.Test_MultiplyModifier, () => new Test_MultiplyModifierEffect(EffectConfigType.TestMultiplyModifier));
        registrations.Add(EffectType.Test_MultiplyModifier2, () => new Test_MultiplyModifierEffect(EffectConfigType.TestMultiplyModifier2));
        // A capped modifier reads two keys, the value and its maximum. Each type must keep its own
        // pair: swapping a single key would limit one effect by the maximum of the other.
        registrations.Add(EffectType.Test_CappedModifier, () => new Test_CappedModifierEffect(EffectConfigType.TestCappedModifier, EffectConfigType.TestCappedModifierMax));
        registrations.Add(EffectType.Test_CappedModifier2, () => new Test_CappedModifierEffect(EffectConfigType.TestCappedModifier2, EffectConfigType.TestCappedModifierMax2));
        registrations.Add(
            EffectType.Test_MultiplyDefenderModifier, () => new Test_MultiplyDefenderModifierEffect(EffectConfigType.TestMultiplyDefenderModifier));
        // Follows the same pairing of value and maximum as the capped modifiers above, in the
        // class for defenders.
        registrations.Add(
            EffectType.Test_CappedDefenderModifier,
            () => new Test_CappedDefenderModifierEffect(EffectConfigType.TestCappedDefenderModifier, EffectConfigType.TestCappedDefenderModifierMax));
    }
}
