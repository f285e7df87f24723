/*
 * Links values of TriggeredAbilityType to the ability classes that carry them out, by passing rows
 * to a Registrations object. AddTo uses two forms: a type argument names one class for a type,
 * while a lambda builds a list of ability objects for it. The class holds no state, so all it
 * contributes lies in those rows. Each type has a single row here, so a further part of an ability
 * belongs in the list of its existing row and not in a second row.
 */
namespace KalnBattle;

/// <summary>Abilities that are named otherwise than their class, or have several parts.</summary>
sealed class PassiveRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        // RunsAround and RunsAway share one class whose name resembles neither, so only the type
        // tells the two rows apart.
        registrations.Add<EmptyTriggeredAbility>(TriggeredAbilityType.RunsAround);
        registrations.Add<EmptyTriggeredAbility>(TriggeredAbilityType.RunsAway);
        // Spawn2 and Spawn3 lead to the same class, so a change to CallGnawerSwarms_SpawnAbility
        // reaches both types.
        registrations.Add<CallGnawerSwarms_SpawnAbility>(TriggeredAbilityType.CallGnawerSwarms_Spawn2);
        registrations.Add<CallGnawerSwarms_SpawnAbility>(TriggeredAbilityType.CallGnawerSwarms_Spawn3);
        registrations.Add<HeroicFusillade_ResurrectAbility>(TriggeredAbilityType.HeroicFusillade_Reset);

        // Each call of the lambda makes new objects, so two calls share no ability object. One
        // call for Ambush gives two of them, the Init part before the Summon part.
        registrations.Add(TriggeredAbilityType.Ambush, () => [new Ambush_InitAbility(), new Ambush_SummonAbility()]);
        // One call gives four separate objects for the one type, in the written order.
        registrations.Add(
            TriggeredAbilityType.AnvilShield,
            () =>
            [
                new AnvilShieldAbility_ApplyAdditionalBlockAndBlockChance(), new AnvilShieldAbility_ApplyIce(),
                new AnvilShieldAbility_FrozenAttackerAdvantage(), new AnvilShieldAbility_ApplyStun(),
            ]);
        registrations.Add(
            TriggeredAbilityType.AggressiveOnslaught,
            () => [new AggressiveOnslaught_PrepareAbility(), new AggressiveOnslaught_SummonAbility(), new AggressiveOnslaught_UnsummonAbility()]);
        registrations.Add(TriggeredAbilityType.BeaconOfRage, () => [new BeaconOfRage_AttackedAbility(), new BeaconOfRage_KilledAbility()]);
        registrations.Add(TriggeredAbilityType.BossAdjutant, () => [new BossAdjutant_ReduceDamageAbility(), new BossAdjutant_MalfunctionAbility()]);
        // The _Old type has a pair of classes of its own, so an edit to the classes in the row
        // above does not reach it through this table.
        registrations.Add(
            TriggeredAbilityType.BossAdjutant_Old, () => [new BossAdjutant_ReduceDamageAbility_Old(), new BossAdjutant_MalfunctionAbility_Old()]);
        registrations.Add(TriggeredAbilityType.CloudOfFlies, () => [new CloudOfFlies_DamageReductionAbility(), new CloudOfFlies_ContaminationAbility()]);
        // The type names only the additional damage, yet its list brings the SetStart part along
        // as well.
        registrations.Add(
            TriggeredAbilityType.CorranditeGreatsword_NormalAttackAdditionalDamage,
            () => [new CorranditeGreatsword_NormalAttackAdditionalDamageAbility(), new CorranditeGreatsword_SetStartAbility()]);
        registrations.Add(TriggeredAbilityType.CosmicHorror, () => [new CosmicHorror_OnKillAbility(), new CosmicHorror_OnMoveAbility()]);
        registrations.Add(TriggeredAbilityType.DaUpheevin, () => [new DaUpheevin_SummonAbility(), new DaUpheevin_DamageAbility()]);
        registrations.Add(
            TriggeredAbilityType.DecoysAndMisdirection,
            () => [new DecoysAndMisdirection_DamageEnemiesAbility(), new DecoysAndMisdirection_BuffFriendsAbility()]);
        registrations.Add(TriggeredAbilityType.FeederTendrils, () => [new FeederTendrilsAbility(), new FeederTendrils_ExtraDamageAbility()]);
        registrations.Add(TriggeredAbilityType.FieldsOfFire, () => [new FieldsOfFire_AddEffectAbility(), new FieldsOfFire_AttackedAbility()]);
        // The list keeps the written order, so the Init part comes third here, although it comes
        // first for Ambush.
        registrations.Add(
            TriggeredAbilityType.FloatingDeath, () => [new FloatingDeath_AttackAbility(), new FloatingDeath_ChainAbility(), new FloatingDeath_InitAbility()]);
        registrations.Add(
            TriggeredAbilityType.FuelledByFury,
            () => [new FuelledByFury_BlockOverkillInitAbility(), new FuelledByFury_CanReviveInitAbility(), new FuelledByFury_ReviveAbility()]);
        registrations.Add(TriggeredAbilityType.GunnersKillOnSight_Attack, () => [new GunnersKillOnSight_AttackAbility(), new GunnersKillOnSight_CritAbility()]);
        registrations.Add(
            TriggeredAbilityType.HypersensoryAbilities, () => [new HypersensoryAbilitiesAbility(), new HypersensoryAbilitiesAbility_MoveAndSpawnDecoy()]);
        registrations.Add(TriggeredAbilityType.ImpossibleForm, () => [new ImpossibleFormAbility(), new ImpossibleForm_AttackAbility()]);
        registrations.Add(
            TriggeredAbilityType.JestersPanoply,
            () => [new JestersPanoplyAbility(), new JestersPanoplyAbility_DiscardHits(), new JestersPanoplyAbility_MoveVisual()]);
        registrations.Add(TriggeredAbilityType.Lifewards, () => [new LifewardsAbility(), new LifewardsAddEffectAbility()]);
        // A list of one part: the class has a suffix that the type lacks. PowerTrip and
        // PsychicStalk have rows of the same shape.
        registrations.Add(TriggeredAbilityType.LordOfTempests, () => [new LordOfTempests_ExtraDamageAbility()]);
        registrations.Add(TriggeredAbilityType.MartialSuperiority, () => [new MartialSuperiorityAbility(), new MartialSuperiorityAddEffectAbility()]);
        registrations.Add(TriggeredAbilityType.OptimizedGait, () => [new OptimizedGaitAbility(), new OptimizedGait_TriggerAttackAbility()]);
        registrations.Add(TriggeredAbilityType.Phantasm, () => [new PhantasmCreateAbility(), new PhantasmDestroyAbility()]);
        registrations.Add(TriggeredAbilityType.PowerTrip, () => [new PowerTrip_InitAbility()]);
        registrations.Add(TriggeredAbilityType.PriorityReclamation, () => [new PriorityReclamationAbility(), new PriorityReclamation_TakeDamageAbility()]);
        registrations.Add(TriggeredAbilityType.PsychicStalk, () => [new PsychicStalk_ExtraAttackDamageAbility()]);
    }
}
