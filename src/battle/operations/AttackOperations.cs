/*
 * Runs attacks from start to finish and books what happened in them. StartAttackOperation opens an
 * attack in the match state, AttackDamageOperation adds its hits and damage, and
 * FinishAttackOperation closes it and evaluates the triggers with the totals. Within a strike, the
 * defender's PendingHit is the shared point of contact: ExecuteHit sets it, TransferHitOperation
 * may take it away or DiscardHitOperation may cancel it, and ExecuteHit reads it again to see what
 * is left. The small register operations update the counters of the units.
 */
namespace KalnBattle;

/// <summary>Starts an attack. The damage that follows counts as part of it.</summary>
public sealed class StartAttackOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="target">The unit or tile to attack. The tile may be empty.</param>
    public void Execute(IEntity attacker, IEntity target, AttackOptions options)
    {
        Processor.EvaluateAbilities(EventTriggerType.PreAttack, new AbilityEntities(
            caster: attacker, actor: attacker, target: target, targetTiles: target?.GetTiles(State), casterTiles: attacker.GetTiles(State),
            parentAbilityOrEffect: options.ParentAbility, triggerAbilityOrEffect: options.SourceAbility));
        // A tile stands for the unit on it. On an empty tile this is null, and the attack starts
        // with an empty list of targets.
        var unit = target.IsTile() ? target.GetUnit(State) : target;
        // Cleared so that the damage of the previous attack doesn't carry over into this one.
        if (attacker.TryGetComponent(out UnitComponent? component)) component.LastAttackDamageMade = 0;
        State.StartAttack(unit == null ? new OngoingAttack(attacker.Id, []) : new OngoingAttack(attacker.Id, unit.Id));
    }
}

/// <summary>Ends the attack, and lets abilities and effects react to it as a whole.</summary>
public sealed class FinishAttackOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity attacker, IEntity target, AttackOptions options)
    {
        if (!State.HasCurrentAttack())
        {
            LogError("FinishAttackOperation: Trying to finish an attack while there is none");
            return;
        }
        var attack = State.FinishAttack();
        // An attack on an empty tile is not counted for either side, but the triggers below are
        // still evaluated.
        if (target.GetUnit(State) is { } unit) Processor.RegisterAttack(attacker, unit, attack.TotalCrits);
        // Effects are refreshed after the counters change and before the triggers, so that
        // abilities meet the updated state.
        RefreshEffects(RefreshEffectTrigger.UnitStateChanged);
        var entities = new AbilityEntities(
            caster: attacker, actor: attacker, target: target, targetTiles: target?.GetTiles(State), casterTiles: attacker.GetTiles(State),
            currentAbilityOrEffect: options.SourceAbility, parentAbilityOrEffect: options.ParentAbility, triggerAbilityOrEffect: options.SourceAbility,
            usedDamageProfiles: attack.UsedDamageProfiles, appliedDamageProfiles: attack.AppliedDamageProfiles, healthDamage: attack.TotalHealthDamage,
            totalDamage: attack.TotalDamage, individualHitDamage: attack.IndividualHitDamage, wasCrit: attack.DidCrit, wasBlock: attack.DidBlock);
        Processor.EvaluateAbilitiesImmediately(EventTriggerType.Attack, entities);
        // AttackDamageOperation sets this flag. An attack in which it stayed unset gives the
        // Attack trigger alone.
        if (attack.HasUsedAttackDamage) Processor.EvaluateAbilitiesImmediately(EventTriggerType.AttackDamageAttack, entities);
    }
}

/// <summary>Strikes with a weapon: with the weapon's own hits, those that effects add, and bonus hits earned during the strike.</summary>
public sealed class AttackDamageOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : ADamageOperation(services, state, processor)
{
    /// <returns>Always empty, since the damage is summed up in the current attack.</returns>
    public OperationResult Execute(IEntity caster, IEntity target, AbilityOrEffect abilityOrEffect, AttackDamageOptions options)
    {
        // The hits run in three rounds on one group: the weapon's own, those added by effects,
        // then the bonus hits earned on the way. The group carries the permission for critical
        // hits and the failed blocks from one round to the next.
        var hits = GetAttackHits(caster, target, abilityOrEffect, options);
        // The effects are looked up only if the number of hits has changed. With 2 weapon hits and
        // a result of 3 the list is built and later passed on with the damage; with 2 and 2 it
        // stays null.
        var hitsModifiers = hits != (options.WeaponHits ?? 1) && !options.BypassHitModifiers ? FindHitsModifiers(caster, target, abilityOrEffect, options.TriggeringAbility) : null;
        var profileType = options.DamageProfile ?? DamageProfileType.Physical;
        var attack = GetCurrentAttackOrDefault(options.IsOutsideAttack);
        attack.HasUsedAttackDamage = true;
        var group = SetupHitGroup(caster, target, profileType, abilityOrEffect, attack.IsCriticalDamageAllowed);
        group.HitsModifiers = hitsModifiers;
        ExecuteHits(hits, attack, group, options);
        if (!options.ExcludeAdditionalHits) ExecuteAdditionalHits(attack, group, options.IsOutsideAttack);
        options.PreventLeftoverHits = true;
        // Read only now, because hits in both earlier rounds can earn bonus hits. The number is
        // fixed once this round begins, so a bonus hit earned during it doesn't lengthen it.
        ExecuteHits(group.PendingBonusHits, attack, group, options);

        attack.DidCrit |= group.DidCrit;
        attack.DidBlock |= group.DidBlock;
        // Once a hit has failed to be critical, the attack loses the permission as well, and later
        // strikes that belong to it set up their group without it.
        attack.IsCriticalDamageAllowed &= group.IsCriticalDamageAllowed;
        attack.TotalCrits += group.TotalCrits;
        RegisterFinalDamage(attack, caster, target, group.TotalDamage, profileType);
        return default;
    }

    private int GetAttackHits(IEntity caster, IEntity target, AbilityOrEffect abilityOrEffect, in AttackDamageOptions options)
    {
        // No number given means one hit. Additional and transferred hits set BypassHitModifiers,
        // so effects don't change their number again.
        var weaponHits = options.WeaponHits ?? 1;
        return options.BypassHitModifiers
            ? weaponHits
            : BattleQuery.GetAttackHits(
                caster, target, new AbilityExecutionContext { Current = abilityOrEffect, Trigger = options.TriggeringAbility }, weaponHits);
    }

    /// <summary>The effects that gave the attack more or fewer hits than the weapon has; null when there are none.</summary>
    private List<DamageBonus>? FindHitsModifiers(IEntity caster, IEntity target, AbilityOrEffect abilityOrEffect, AbilityOrEffect? triggeringAbility)
    {
        List<DamageBonus>? modifiers = null;
        var entities = new AbilityEntities(
            actor: caster, caster: caster, target: target, currentAbilityOrEffect: abilityOrEffect, triggerAbilityOrEffect: triggeringAbility);
        using var effects = EffectOnTarget.FindActive(State, EffectsQuery, BaseEffect.Hooks.CreateEffectHitsBonusForAttack);
        foreach (var (effect, action, owner) in effects)
        {
            (entities.Owner, entities.Effect) = (owner, effect);
            // Null and 0 are left out, but negative numbers stay: additions of 2, 0 and -1 give
            // two entries. The list is made with the first entry, so null means that no effect had
            // a part.
            if (action.HitsBonusForAttack(entities, effect)?.Addition is { } hits and not 0) (modifiers ??= []).Add(new() { Effect = effect.GetEffectType(), Addition = hits });
        }
        return modifiers;
    }

    /// <summary>Runs the additional hits without a damage profile, which are part of the weapon's strike. Hits with a profile are separate attacks.</summary>
    private void ExecuteAdditionalHits(OngoingAttack attack, OngoingHitGroup group, bool isOutsideAttack)
    {
        var entities = new AbilityEntities(
            caster: group.Attacker, target: group.Defender, casterTile: group.Attacker.GetMainTile(State), currentAbilityOrEffect: group.AbilityOrEffect,
            triggerAbilityOrEffect: group.AbilityOrEffect, individualHitDamage: attack.IndividualHitDamage);
        using var additionalHits = AdditionalHitsFromEffects.GetAdditionalHitsFromEffects(
            entities, State, Processor, EffectsQuery, group.DamageProfileType, isPrediction: false);
        using var data = AdditionalHitsFromEffects.GetAdditionalHitsData(additionalHits, null, group.AbilityOrEffect, isOutsideAttack, excludeAdditionalHits: false);
        // Each entry brings its own damage and number of hits but runs in the weapon's group, so
        // it strikes with the weapon's damage profile and continues its series of critical hits.
        // Entries with a profile are left to ExecuteAdditionalHitsWithDamageProfileTypeOperation.
        foreach (var (options, _, _) in data)
            if (options.DamageProfile == DamageProfileType.None)
                ExecuteHits(options.WeaponHits ?? 1, attack, group, options);
    }

    private void ExecuteHits(int hits, OngoingAttack attack, OngoingHitGroup group, AttackDamageOptions options)
    {
        for (var i = 0; i < hits; i++)
        {
            // These three options are renewed before each hit, since the hit before may have
            // changed what they are taken from. PreventCrit only goes from false to true: after a
            // critical first hit and a normal second one, the third can't be critical, and the
            // group counts one critical hit.
            options.PreventCrit |= !group.IsCriticalDamageAllowed;
            options.FailedBlockIds = group.FailedBlockIds;
            options.PreviousHitsDamage = attack.TotalDamage;
            var hit = ExecuteHit(attack.CurrentHitIndex, group, options);
            // A hit that was discarded or found no unit comes back as default, with DidCrit false,
            // so it ends the series of critical hits too.
            CountHit(hit, hit.BaseDamage, attack, group);
            // A series of critical hits ends with the first hit that is not critical.
            if (!hit.DidCrit) group.IsCriticalDamageAllowed = false;
            else
            {
                group.DidCrit = true;
                group.TotalCrits++;
            }
        }
    }

    /// <inheritdoc cref="AbilityDamageOperation.GetHitDamage"/>
    public int GetHitDamage(in AttackDamageOptions options) => options.Damage.GetDamage(Random);

    /// <summary>Runs one hit. The order in which random numbers are drawn must not change: base damage, abilities before the hit, critical hit, damage, then evasion and block.</summary>
    private OperationResult ExecuteHit(int hitIndex, OngoingHitGroup group, AttackDamageOptions options)
    {
        var (attacker, abilityOrEffect) = (group.Attacker, group.AbilityOrEffect);
        // Looked up anew for each hit. Without a unit the hit ends before any random number is
        // drawn.
        if (group.Defender.GetUnit(State) is not { } defender) return default;
        var unit = defender.GetComponent<UnitComponent>();
        var attackerComponent = attacker.GetBaseUnitComponent();
        var baseDamage = GetHitDamage(options);
        var profile = BattleQuery.GetDamageProfileOrDefault(group.DamageProfileType);

        // Offers the hit to the abilities evaluated below, which can transfer or discard it. The
        // assignment replaces whatever the previous hit left behind, so an old mark can't affect
        // this one.
        unit.PendingHit = new AttackHit(baseDamage, group.DamageProfileType, Discarded: false);
        var entities = new AbilityEntities(caster: attacker, actor: attacker, target: defender, damageProfile: group.DamageProfileType, hitIndex: hitIndex);
        Processor.EvaluateAbilitiesImmediately(EventTriggerType.PreAttackHit, entities);
        Processor.EvaluateAbilitiesImmediately(EventTriggerType.PreAttackDamageHit, entities);
        // A discarded hit stops here: no critical roll, no damage and no triggers after the hit. A
        // FirstAttackCritical bonus is kept for a later hit.
        if (unit.PendingHit is { Discarded: true }) return default;
        if (unit.PendingHit == null)
        {
            // An ability has passed the hit on to another unit. For the defender it goes on without damage.
            baseDamage = 0;
            options.PreventCrit = true;
        }

        // Either source forces a critical hit, but PreventCrit is checked first below and wins
        // over both.
        var isForcedCrit = options.ForceCrit || attackerComponent?.Bonus.Contains(UnitBonus.FirstAttackCritical) == true;
        var critical = options.PreventCrit
            ? new CritDamageInfo(baseDamage, DidCrit: false)
            : DamagePrediction.CalculateCriticalDamage(attacker, defender, baseDamage, isForcedCrit, abilityOrEffect);
        var prediction = DamagePrediction.PredictAttack(new AttackPredictionRequest
        {
            TriggeringAbilityOrEffect = options.TriggeringAbility,
            CurrentAbilityOrEffect = abilityOrEffect,
            Attacker = attacker,
            Defender = defender,
            Damage = critical.Damage,
            DamageProfile = profile,
            BypassArmor = options.BypassArmor,
            ForceOverkill = options.ForceOverkill,
            IsCrit = critical.DidCrit,
            UseDamageSpread = options.UseDamageSpread,
            HitIndex = hitIndex,
            DefenderInitialHealth = group.InitialHealth,
            Max = options.Max,
        });
        if (unit.PendingHit is { } landing) unit.PendingHit = landing with { Modifiers = prediction.Modifiers };
        var damage = DamagePrediction.RandomlyResolveMinMaxDamage(prediction.TotalDamage);
        // The bonus is good for one hit. It is removed only after the prediction, so that the
        // calculations above can still see it.
        if (isForcedCrit) attackerComponent?.Bonus.Remove(UnitBonus.FirstAttackCritical);

        // The prediction may name another damage profile than the weapon's, and then that one is
        // dealt. InitialDamage is the base damage before critical hit and modifiers, which is 0
        // for a transferred hit. Modifiers lists the effects on the number of hits first, then
        // those from the prediction.
        var dealt = Processor.DealDamage(attacker, defender, new DealDamageInfo
        {
            Damage = damage,
            DamageType = attackerComponent?.DamageType ?? default,
            DamageProfileType = prediction.DamageProfile?.DamageProfileType ?? group.DamageProfileType,
            IsOutsideAttack = options.IsOutsideAttack,
            HitIndex = hitIndex,
            CappedDamage = options.Damage.CapDamage,
            DidCrit = critical.DidCrit,
            PreventBlock = options.PreventBlock || profile.HasTrait(DamageTrait.NoBlocking),
            PreventLeftoverHits = options.PreventLeftoverHits,
            FailedBlockIds = options.FailedBlockIds,
            PreviousHitsDamage = options.PreviousHitsDamage,
            ForceOverkill = options.ForceOverkill,
            BypassArmor = options.BypassArmor,
            InitialHealth = group.InitialHealth,
            Source = new(
                attacker.Id, options.OverrideKillerId, DamageReason.Ability,
                StaticBattleRules.GetDamageSourceAbility(abilityOrEffect, options.TriggeringAbility), options.AdditionalHitSource),
            InitialDamage = baseDamage,
            Modifiers = group.HitsModifiers == null ? prediction.Modifiers : [.. group.HitsModifiers, .. prediction.Modifiers],
        });
        var result = new OperationResult
        {
            TotalDamageBeforeTransfer = dealt.TotalDamageBeforeTransfer,
            TotalHealthDamageBeforeTransfer = dealt.TotalHealthDamageBeforeTransfer,
            BaseDamage = baseDamage,
            DidCrit = dealt.DidCrit,
            DidBlock = dealt.DidBlock,
        };
        result.AddFailedBlockIds(dealt.FailedBlockIds);
        // Also runs for a hit that was transferred away, since only a discarded hit or a missing
        // unit leaves the method early.
        EvaluateAfterHitTriggers(abilityOrEffect, attacker, defender, hitIndex, result.DidBlock);
        return result;
    }
}

/// <summary>Publishes that an attack struck an empty tile.</summary>
public sealed class AttackTileOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity targetTile)
    {
        Events.StartGroup(GroupType.TileDamage, targetTile.Id, "", null);
        Events.Action(StepType.AttackTile, targetTile.Id, []);
        Events.FinishGroup();
    }
}

/// <summary>
/// Counts an attack for both sides. FinishAttackOperation asks for it when the target has a unit,
/// and passes the critical hits of the whole attack.
/// </summary>
public sealed class RegisterAttackOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity attacker, IEntity defender, int totalCrits)
    {
        attacker.GetBaseUnitComponent()?.RegisterAttackMade(defender, totalCrits);
        if (defender.TryGetComponent(out UnitComponent? unit)) unit.RegisterAttackReceived(totalCrits);
    }
}

/// <summary>
/// Counts a block for the defender. An entity without UnitComponent is passed over.
/// </summary>
public sealed class RegisterBlockOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public void Execute(IEntity defender)
    {
        if (defender.TryGetComponent(out UnitComponent? unit)) unit.RegisterBlockMade();
    }
}

public sealed class RegisterDamageOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// The first parameter is not used: received damage is counted by its profile for the defender
    /// alone, and only if that has a UnitComponent.
    /// </summary>
    public void Execute(IEntity? _, IEntity defender, DamageProfileType damageProfileType)
    {
        if (defender.TryGetComponent(out UnitComponent? unit)) unit.RegisterReceivedDamage(damageProfileType);
    }
}

/// <summary>Runs the additional hits of effects that have a damage profile of their own.</summary>
public sealed class ExecuteAdditionalHitsWithDamageProfileTypeOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="onlyEffectType">The effect whose hits are run; null for those of all effects.</param>
    /// <param name="excludeAdditionalHits">Whether these hits bring no additional hits themselves.</param>
    public OperationResult Execute(
        AbilityEntities entities, AbilityOrEffect source, DamageProfileType? damageProfileType, EffectType? onlyEffectType, bool excludeAdditionalHits)
    {
        var result = new OperationResult();
        using var additionalHits = AdditionalHitsFromEffects.GetAdditionalHitsFromEffects(
            entities, State, Processor, EffectsQuery, damageProfileType, isPrediction: false);
        using var data = AdditionalHitsFromEffects.GetAdditionalHitsData(additionalHits, onlyEffectType, source, isOutsideAttack: false, excludeAdditionalHits);
        foreach (var (options, effectType, ownerId) in data)
        {
            // Hits without a profile belong to the weapon's strike and are run by
            // AttackDamageOperation. Skipping them here keeps them from striking twice.
            if (options.DamageProfile == DamageProfileType.None) continue;
            Events.StartGroup(GroupType.EffectAdditionalHits, ownerId, effectType.ToString(), null);
            result.Combine(Processor.AttackDamage(entities.Caster, entities.Target, source, options));
            Processor.Inform(new() { { TagKey.Attacker_Id, entities.Caster.Id.Int() } });
            Events.FinishGroup();
        }
        return result;
    }
}

/// <summary>Passes the hit that is about to land on to other units.</summary>
public sealed class TransferHitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <param name="transferTargets">The units that take the hit. Each takes all of it.</param>
    public OperationResult Execute(IEntity caster, IEntity originalTarget, List<IEntity> transferTargets, AbilityOrEffect abilityOrEffect)
    {
        var result = new OperationResult();
        // Only a hit in progress can be passed on. After one transfer PendingHit is null, so a
        // second transfer of the same hit gives an empty result.
        if (!originalTarget.TryGetComponent(out UnitComponent? unit) || unit.PendingHit is not { } hit) return result;
        // Null tells the waiting ExecuteHit to go on with 0 damage. It is set before the new hits
        // run, so abilities that react to them don't find the old hit still pending.
        unit.PendingHit = null;
        foreach (var target in transferTargets)
        {
            TransferDamageOperation.Publish(Events, caster, originalTarget, target);
            // What is passed on is the base damage, before critical hit and prediction, so these
            // are worked out anew for each target. A hit of 10 passed to two units starts with 10
            // for each, not 5.
            result.Combine(Processor.AttackDamage(caster, target, abilityOrEffect, new AttackDamageOptions(new HitDamage(hit.Damage))
            {
                DamageProfile = hit.DamageProfile,
                BypassHitModifiers = true,
                IsOutsideAttack = true,
            }));
        }
        return result;
    }
}

/// <summary>Makes the hit that is about to land miss.</summary>
public sealed class DiscardHitOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    public OperationResult Execute(IEntity target)
    {
        // Keeps the damage and profile of the pending hit and sets the mark that ExecuteHit checks
        // after its triggers. Without a pending hit the mark carries damage 0 and the profile
        // None.
        if (target.TryGetComponent(out UnitComponent? unit))
            unit.PendingHit = new AttackHit(unit.PendingHit?.Damage ?? 0, unit.PendingHit?.DamageProfile ?? DamageProfileType.None, Discarded: true);
        return default;
    }
}
