/*
 * Strikes units and machines with the hits of an ability. For a unit, AbilityDamageOperation opens
 * a hit group, strikes the requested hits, then the bonus hits earned meanwhile, and ends with
 * RegisterFinalDamage. Each hit is predicted, offered to abilities through PreAttackHit, dealt,
 * and added by CountHit to both the attack and the group. The order matters, since the total, hit
 * index and failed blocks left by one hit are inputs to the next. MachineDamageOperation skips
 * these totals and resolves each hit to damage, destruction or nothing.
 */
namespace KalnBattle;

/// <summary>Base of the operations that strike a defender with a series of hits.</summary>
public abstract class ADamageOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// Call it before the first hit, because InitialHealth keeps the health from before the series;
    /// a defender that is no unit gets 0. The failed blocks may already hold entries from earlier
    /// groups of the same attack.
    /// </summary>
    protected OngoingHitGroup SetupHitGroup(
        IEntity attacker, IEntity defender, DamageProfileType damageProfileType, AbilityOrEffect abilityOrEffect, bool isCriticalDamageAllowed) => new()
    {
        Attacker = attacker,
        Defender = defender,
        DamageProfileType = damageProfileType,
        AbilityOrEffect = abilityOrEffect,
        IsCriticalDamageAllowed = isCriticalDamageAllowed,
        InitialHealth = defender.IsUnit() ? defender.GetStat(StatType.Health, StatPart.Current) : 0,
        FailedBlockIds = GetFailedBlockIds(),
    };

    /// <summary>The attack in which the hits are counted. Outside an attack it is a default one, whose counts nothing reads.</summary>
    protected OngoingAttack GetCurrentAttackOrDefault(bool isOutsideAttack) =>
        isOutsideAttack ? BattleQuery.GetDefaultAttack() : BattleQuery.GetCurrentAttackOrDefault();

    /// <summary>The blocks that failed during the attack: the attack's own list, so that all of its hits add to it.</summary>
    protected List<EntityId> GetFailedBlockIds() => State.GetCurrentAttack()?.FailedBlockIds ?? [];

    /// <param name="individualDamage">The damage reported to effects that ask for the damage of single hits.</param>
    protected void CountHit(in OperationResult hit, int individualDamage, OngoingAttack attack, OngoingHitGroup group)
    {
        UpdateHitGroupAfterHit(group);
        // Advances after the hit, so the next one continues from here, even if it belongs to a
        // later group of the same attack.
        attack.CurrentHitIndex++;
        // The totals use the amounts from before any transfer, so transferred damage still counts
        // in full.
        attack.TotalDamage += hit.TotalDamageBeforeTransfer;
        attack.TotalHealthDamage += hit.TotalHealthDamageBeforeTransfer;
        attack.IndividualHitDamage.Add(individualDamage);
        group.TotalDamage += hit.TotalDamageBeforeTransfer;
        group.TotalHealthDamage += hit.TotalHealthDamageBeforeTransfer;
        RegisterBlocks(hit, group);
    }

    /// <summary>Moves the bonus hits that the attacker earned with the hit to the group.</summary>
    protected static void UpdateHitGroupAfterHit(OngoingHitGroup group)
    {
        if (group.Attacker == null || !group.Attacker.TryGetComponent(out UnitComponent? attacker)) return;
        group.PendingBonusHits += attacker.PendingBonusHits;
        // Cleared at once, or the next hit would add the same ones again. If the first hit earns 2
        // and the third 1, the group ends with 3 and the attacker with 0.
        attacker.PendingBonusHits = 0;
    }

    protected void RegisterBlocks(in OperationResult hit, OngoingHitGroup group)
    {
        if (hit.DidBlock)
        {
            Processor.RegisterBlock(group.Defender);
            // Never set back to false here, so one blocked hit marks the whole group.
            group.DidBlock = true;
        }
        // Inside an attack this extends the attack's own list, which AbilityDamageOperation passes
        // on with the next hit.
        if (hit.FailedBlockIds != null) group.FailedBlockIds.AddRange(hit.FailedBlockIds);
    }

    protected void EvaluateAfterHitTriggers(AbilityOrEffect abilityOrEffect, IEntity? attacker, IEntity defender, int hitIndex, bool didBlock)
    {
        // The defender is actor, target and owner here, whereas PreAttackHit names the attacker as
        // actor. Tiles are read after the damage, and the caster's are null without an attacker.
        var entities = new AbilityEntities(
            caster: attacker, actor: defender, target: defender, owner: defender, casterTiles: attacker?.GetTiles(State), targetTiles: defender.GetTiles(State),
            currentAbilityOrEffect: abilityOrEffect, hitIndex: hitIndex);
        // A blocked hit raises both triggers, and abilities that react to the block are evaluated
        // first.
        if (didBlock) Processor.EvaluateAbilitiesImmediately(EventTriggerType.UnitBlocked, entities);
        Processor.EvaluateAbilitiesImmediately(EventTriggerType.AttackHit, entities);
    }

    protected void RegisterFinalDamage(OngoingAttack attack, IEntity attacker, IEntity defender, int totalDamage, DamageProfileType damageProfileType)
    {
        attack?.UsedDamageProfiles.Add(damageProfileType);
        // A series with a total of 0 leaves its profile among the used ones, but not among the
        // applied ones, and registers no damage.
        if (totalDamage > 0)
        {
            attack?.AppliedDamageProfiles.Add(damageProfileType);
            Processor.RegisterDamage(attacker, defender, damageProfileType);
        }
        // Raised even when the total is 0, so abilities on FinalDamage cannot take it as proof of
        // damage.
        Processor.EvaluateAbilitiesImmediately(EventTriggerType.FinalDamage, new AbilityEntities(
            caster: attacker, actor: defender, target: defender, owner: defender, casterTiles: attacker?.GetTiles(State), targetTiles: defender.GetTiles(State)));
    }
}

/// <summary>Deals damage that does not come from a weapon: without critical hits, and without the hits that effects add.</summary>
public sealed class AbilityDamageOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : ADamageOperation(services, state, processor)
{
    /// <param name="defender">The unit to strike, or its tile.</param>
    /// <returns>Always empty, since the damage is summed up in the current attack.</returns>
    public OperationResult Execute(IEntity attacker, IEntity defender, AbilityOrEffect abilityOrEffect, AbilityDamageOptions options)
    {
        // A tile without a unit ends here, with no hits, no records and no FinalDamage trigger.
        if (defender.GetUnit(State) is not { } unit) return default;
        var profileType = options.DamageProfile ?? DamageProfileType.None;
        var attack = GetCurrentAttackOrDefault(options.IsOutsideAttack);
        var group = SetupHitGroup(attacker, unit, profileType, abilityOrEffect, isCriticalDamageAllowed: false);
        ExecuteHits(options.Hits ?? 1, attack, group, options);
        // Set between the two passes, so that the requested hits keep the caller's value and the
        // bonus hits go out with true.
        options.PreventLeftoverHits = true;
        // The count is read once, before this pass, so bonus hits earned during it are not struck
        // here. If 3 requested hits earn 2 bonus hits, 5 are struck.
        ExecuteHits(group.PendingBonusHits, attack, group, options);
        // Keeps the mark of a block from an earlier group of the attack.
        attack.DidBlock |= group.DidBlock;
        RegisterFinalDamage(attack, attacker, unit, group.TotalDamage, profileType);
        return default;
    }

    /// <summary>The damage of one hit, drawn anew for each.</summary>
    public int GetHitDamage(in AbilityDamageOptions options) => options.Damage.GetDamage(Random);

    private void ExecuteHits(int hits, OngoingAttack attack, OngoingHitGroup group, AbilityDamageOptions options)
    {
        var profile = BattleQuery.GetDamageProfileOrDefault(group.DamageProfileType);
        for (var i = 0; i < hits; i++)
        {
            options.FailedBlockIds = group.FailedBlockIds;
            // Read anew for each hit: after hits of 10 and 15 in a fresh attack, the third gets
            // 25.
            options.PreviousHitsDamage = attack.TotalDamage;
            var hit = ExecuteHit(GetHitDamage(options), attack.CurrentHitIndex, group, profile, options);
            // A discarded hit is counted too. Its empty result adds no damage but takes up a hit
            // index and an entry of 0 in IndividualHitDamage.
            CountHit(hit, hit.TotalDamageBeforeTransfer, attack, group);
        }
    }

    private OperationResult ExecuteHit(int baseDamage, int hitIndex, OngoingHitGroup group, DamageProfile profile, in AbilityDamageOptions options)
    {
        var (attacker, defender, abilityOrEffect) = (group.Attacker, group.Defender, group.AbilityOrEffect);
        var damageType = options.DamageType ?? DamageType.Universal;
        var damage = DamagePrediction.CalculateAbilityDamage(
            baseDamage, attacker, attacker.GetMainTile(State), defender, abilityOrEffect, options.TriggeringAbility, damageType, profile, hitIndex);

        var unit = defender.GetComponent<UnitComponent>();
        // Placed on the defender before the trigger, so that abilities on PreAttackHit can discard
        // the hit or remove it.
        unit.PendingHit = new AttackHit(damage, profile.DamageProfileType, Discarded: false);
        Processor.EvaluateAbilitiesImmediately(
            EventTriggerType.PreAttackHit, new AbilityEntities(caster: attacker, actor: attacker, target: defender, hitIndex: hitIndex));
        // A discarded hit deals nothing and raises no after-hit triggers.
        if (unit.PendingHit is { Discarded: true }) return default;
        // A removed hit still goes through DealDamage with 0 damage, and its after-hit triggers
        // run.
        if (unit.PendingHit == null) damage = 0;

        var result = Processor.DealDamage(attacker, defender, new DealDamageInfo
        {
            Damage = damage,
            DamageType = damageType,
            DamageProfileType = profile.DamageProfileType,
            IsOutsideAttack = options.IsOutsideAttack,
            HitIndex = hitIndex,
            PreventBlock = profile.HasTrait(DamageTrait.NoBlocking),
            PreventLeftoverHits = options.PreventLeftoverHits,
            FailedBlockIds = options.FailedBlockIds,
            PreviousHitsDamage = options.PreviousHitsDamage,
            ForceOverkill = options.ForceOverkill,
            ArmorFirst = options.ArmorFirst,
            Source = new(
                attacker?.Id ?? EntityId.NO_ENTITY, options.OverrideKillerId, DamageReason.Ability,
                StaticBattleRules.GetDamageSourceAbility(abilityOrEffect, options.TriggeringAbility)),
        });
        EvaluateAfterHitTriggers(abilityOrEffect, attacker, defender, hitIndex, result.DidBlock);
        return result;
    }
}

/// <summary>Strikes a machine. It has no health: each hit destroys it, damages it or does nothing.</summary>
public sealed class MachineDamageOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : ADamageOperation(services, state, processor)
{
    /// <param name="destroyChance">The chance of each hit to destroy the machine, in percent.</param>
    public OperationResult Execute(IEntity attacker, IEntity target, AbilityOrEffect abilityOrEffect, int hits, int destroyChance)
    {
        if (!target.IsMachine())
        {
            LogError("AttackMachineOperation: Trying to attack but target is not a machine " + target?.Id);
            return default;
        }
        var attack = GetCurrentAttackOrDefault(isOutsideAttack: false);
        for (var i = 0; i < hits; i++) ExecuteHit(attack.CurrentHitIndex, attacker, target, abilityOrEffect, destroyChance);
        return default;
    }

    private void ExecuteHit(int hitIndex, IEntity attacker, IEntity machine, AbilityOrEffect abilityOrEffect, int destroyChance)
    {
        // Evaluated before the chance is worked out, so a change that abilities make here can
        // still affect the result.
        Processor.EvaluateAbilitiesImmediately(
            EventTriggerType.PreAttackHit, new AbilityEntities(caster: attacker, actor: attacker, target: machine, hitIndex: hitIndex));
        var hit = DamagePrediction.ResolveMachineHit(machine, DamagePrediction.GetMachineDestroyChance(attacker, machine, destroyChance));

        // Stays open until FinishGroup below, across the effect, the kill and the after-hit
        // triggers. A return in between would leave it open.
        Events.StartGroup(GroupType.MachineDamage, machine.Id, abilityOrEffect.ToString(), null);
        // Flags are added only when they apply, so a hit that did nothing carries neither, and the
        // attacker's id is left out when there is none.
        var tags = new OrderedDictionary<TagKey, int>();
        if (attacker != null) tags.Add(TagKey.Attacker_Id, attacker.Id.Int());
        if (hit.IsDamaged) tags.Add(TagKey.Attack_WasMachineDamaged, 1);
        if (hit.IsDestroyed) tags.Add(TagKey.Attack_WasMachineDestroyed, 1);
        // Reported before the effect and the kill, so that the hit precedes its consequences.
        Events.Action(StepType.MachineHit, machine.Id, tags);
        if (hit.IsDamaged)
            Processor.AddEffect(attacker, machine, AddEffectBehaviour.GetEffectBuilder(default, EntityId.NO_ENTITY), EffectType.Damaged);
        if (hit.IsDestroyed) Processor.RecordKill(attacker, machine, abilityOrEffect);
        // Also runs for a hit that did nothing. Machines do not raise UnitBlocked here, only
        // AttackHit.
        EvaluateAfterHitTriggers(abilityOrEffect, attacker, machine, hitIndex, didBlock: false);
        Events.FinishGroup();
    }
}
