/*
 * Plays attacks with a unit's weapon, from the choice of the weapon to the last damage message. A
 * clip is started on the caster, and its events decide when each target is hit; a weapon with a
 * projectile shoots, and any other hits directly. The base class walks through a given list of
 * hits and waits for an event before each. The normal attack instead picks its weapon from the
 * battle's info message, turns the caster, and lets parallel coroutines answer the events. Both
 * ways share the current weapon, the number of shots fired and the added-up delay, which must be
 * reset before each attack.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>The look of a unit's weapon.</summary>
public sealed class WeaponVisualConfig
{
    /// <summary>
    /// Only CorrectForHandedness starts as true. The other two take part in the search for a
    /// weapon, while this one is passed on when the caster turns to his target.
    /// </summary>
    public bool IsMelee, IsSpecial, CorrectForHandedness = true;

    /// <summary>Whether the weapon is preferred for targets more than two tiles away.</summary>
    public bool IsRange3;
    /// <summary>
    /// Must match exactly in FindWeaponVisualConfig; only the fallback search ignores it.
    /// </summary>
    public DamageProfileType DamageProfile = DamageProfileType.Physical;
    /// <summary>
    /// In a normal attack this gives way to the caster's own override animation, if he has one.
    /// </summary>
    public ABaseUnitView.AbilityAnimationType AnimationType = ABaseUnitView.AbilityAnimationType.Attack;

    /// <summary>The time in seconds between the shots that the last event of the clip fires.</summary>
    public float DelayBetweenRemainingShots = 0.1f;
    public bool PlayTimeline = true;
    public UnitTimelines.Type Timeline = UnitTimelines.Type.NormalAttack;

    /// <summary>The projectile; null for a melee weapon.</summary>
    public ProjectileAnimationEventConfig? AttackProjectile;
    /// <summary>
    /// Also used by weapons with a projectile: the model's parts named in VisualElements turn to
    /// this point of the target before the shot.
    /// </summary>
    public CreateObjectPosition MeleeHitPosition = CreateObjectPosition.TargetBase;
    public List<UnitViewPivotPoint> ProjectileStartPoints = [UnitViewPivotPoint.WeaponTip];

    /// <summary>Whether shots start from random points. If not, they use the points in turn.</summary>
    public bool RandomizeProjectileStartPoints;

    /// <summary>Whether a single shot is shown for all targets.</summary>
    public bool OnlyOneProjectile;
    public bool AlignHitToProjectileDirection;
    /// <summary>
    /// A melee hit gets this value as it is. For a projectile it is multiplied by BattleFeel.SizeOf
    /// for the target, so the impact also depends on the hit.
    /// </summary>
    public float HitEffectScale = 1;
    public SceneObject? MeleeHitEffect;
    public AbilityVisualsUtils.CameraShake MinimumCameraShake;
    public float MinimumCameraShakeStrength = 1;
    public AbilitySoundConfig SoundConfig = null!;

    public UnitTimelines.Type? GetTimelineIfEnabled() => PlayTimeline ? Timeline : null;
}

/// <summary>Attacks with a weapon. Each "fire" event of the clip triggers a shot or a hit, and "fire_remaining" triggers all that are left.</summary>
public abstract class AWeaponAttackAbilityVisualsBase : AActiveAbilityVisualsBase
{
    /// <summary>
    /// The first two events deal hits. HIT_ANIMATION_EVENT only sets the "Hit" trigger on the
    /// initial target's animator and plays no damage.
    /// </summary>
    public const string FIRE_EVENT = "fire", FIRE_REMAINING_EVENT = "fire_remaining", HIT_ANIMATION_EVENT = "hit_animation";

    /// <summary>
    /// The weapon of the running attack. It must be set before events are handled, because
    /// AttackTarget does nothing while it is null.
    /// </summary>
    protected WeaponVisualConfig? _weaponWeaponVisualConfig;
    protected int _shotsFired;

    /// <summary>The time in seconds before the next shot.</summary>
    protected float _delay;
    /// <summary>
    /// Holds back the remaining messages after the last hit until the additional hits are through.
    /// </summary>
    protected bool _additionalHitsFinished;

    /// <summary>The time in seconds after which a shot is fired without its event; null for the usual time.</summary>
    protected virtual float? CustomFireEventTimeout => null;

    /// <param name="animationNotReadyMode">Whether the clip has no events. Then there is a shot in each frame.</param>
    public IEnumerator PlayCasterNormalAttackVisuals(List<GroupMessage> damageMessages, WeaponVisualConfig weapon, bool animationNotReadyMode)
    {
        (_shotsFired, _delay) = (0, 0);
        Utils.Actions.Animate.PlayCasterAbilityAnimationNow(weapon.AnimationType, weapon.GetTimelineIfEnabled(), allowDying: true);
        yield return PlayCasterNormalAttackDamageVisuals(damageMessages, weapon, animationNotReadyMode);
        yield return Utils.Flow.Wait.WaitForCasterIsIdle();
    }

    /// <param name="weapon">The weapon; null if there are no hits yet.</param>
    public IEnumerator PlayCasterNormalAttackDamageVisuals(List<GroupMessage> damageMessages, WeaponVisualConfig? weapon, bool animationNotReadyMode)
    {
        // Stored even if null. The loop below then still waits for an event per target, but
        // AttackTarget shows nothing.
        _weaponWeaponVisualConfig = weapon;
        Utils.Flow.Wait.ClearAnimationEvents(Caster, FIRE_REMAINING_EVENT);
        foreach (var target in damageMessages)
        {
            // Cleared for each target, so that one "fire" serves only one of them.
            // "fire_remaining" is cleared just once before the loop, so it stays noted when it has
            // come. With the events fire, fire, fire_remaining and five targets, the third is hit
            // at the last event, and the fourth and fifth follow without another one.
            Utils.Flow.Wait.ClearAnimationEvents(Caster, FIRE_EVENT);
            if (animationNotReadyMode) yield return null;
            else yield return Utils.Flow.Wait.WaitForGenericAnimationEventAny(Caster, [FIRE_EVENT, FIRE_REMAINING_EVENT], CustomFireEventTimeout);
            AttackTarget(target);
        }
    }

    public void AttackTarget(GroupMessage damageMessage)
    {
        if (_weaponWeaponVisualConfig != null) PlayWeaponAttackFX(damageMessage, _weaponWeaponVisualConfig);
    }

    public void PlayWeaponAttackFX(GroupMessage damageMessage, WeaponVisualConfig weaponWeaponVisualConfig)
    {
        var weapon = weaponWeaponVisualConfig;
        // The projectile decides between shot and direct hit, not IsMelee, which only matters when
        // a weapon is searched for.
        if (weapon.AttackProjectile == null)
        {
            HitSpecificTarget(
                damageMessage, weapon.MeleeHitEffect, 0, false, weapon.MinimumCameraShake, weapon.MinimumCameraShakeStrength, weapon.HitEffectScale);
            return;
        }
        // The camera shakes in the callback, thus at the impact and not when the shot leaves the
        // weapon.
        Utils.Effects.Projectiles.SpawnProjectile(
            weapon.AttackProjectile, Caster.GetPivotPoint(GetPivotPointFromWeapon(weapon, _shotsFired)).Position, damageMessage, true, GetProjectileInfo(weapon, damageMessage),
            _ => Utils.Effects.Camera.PlayCameraShake(weapon.MinimumCameraShake, weapon.MinimumCameraShakeStrength));
    }

    /// <summary>
    /// Reads _delay at the moment of the call, so the delay has to be added up before this.
    /// </summary>
    protected ProjectileInfo GetProjectileInfo(WeaponVisualConfig weapon, GroupMessage target) => new()
    {
        Delay = _delay, ObjectToInstantiateOnImpactScale = weapon.HitEffectScale * BattleFeel.SizeOf(target), AlignHitToProjectileDirection = weapon.AlignHitToProjectileDirection,
    };
}

/// <summary>An ability that looks like a normal attack.</summary>
public abstract class ANormalAttackLikeAbilityVisualsBase : AWeaponAttackAbilityVisualsBase
{
    /// <summary>Whether the caster's clip sends the events of a weapon.</summary>
    public bool IsAnimationsReady = true;

    /// <summary>The object with the unit's weapons.</summary>
    public SceneObject NormalAttackVisuals = null!;

    /// <summary>
    /// The flag is inverted here: clips that are ready have events to wait for, and all others get
    /// one shot per frame.
    /// </summary>
    public IEnumerator PlayCasterNormalAttackVisuals(List<GroupMessage> damageMessages, WeaponVisualConfig weapon) =>
        PlayCasterNormalAttackVisuals(damageMessages, weapon, !IsAnimationsReady);
    public IEnumerator PlayCasterNormalAttackDamageVisuals(List<GroupMessage> damageMessages, WeaponVisualConfig? weapon) =>
        PlayCasterNormalAttackDamageVisuals(damageMessages, weapon, !IsAnimationsReady);
    public DamageProfileType GetDamageProfile() => (DamageProfileType)Utils.Stream.Info.GetDamageProfile();
    public WeaponVisualConfig? GetWeapon() => GetWeapon(MainGroup);
    public WeaponVisualConfig? GetWeapon(GroupMessage? group) => Utils.Stream.Info.GetWeapon(group);
    /// <summary>
    /// The order of the arguments changes in this call: isMelee comes first here but is passed
    /// last. All four have the same type, so the compiler wouldn't notice a mix-up.
    /// </summary>
    public WeaponVisualConfig? GetWeaponForDamageProfile(
        DamageProfileType damageProfileType, bool? isMelee = null, bool? isSpecial = null, bool? useFallback = null, bool? isRange3 = null) =>
        Utils.Actions.Attack.GetWeapon(NormalAttackVisuals, damageProfileType, isSpecial, useFallback, isRange3, isMelee);
}

/// <summary>The visuals of a unit's normal attack with the weapon that the battle has chosen. Other visuals also get the unit's weapons from here.</summary>
[Shows(ActiveAbilityType.Brem_NormalAttack)]
public class Brem_NormalAttackVisuals : AWeaponAttackAbilityVisualsBase
{
    /// <summary>
    /// The distance must be greater than this, so a target 2 tiles away is still near and one 3
    /// tiles away is far.
    /// </summary>
    private const int FarTarget = 2;

    /// <summary>The names of the model's parts that turn to the target before the shot.</summary>
    public string[] VisualElements = [];

    /// <summary>The weapons, of which the first suitable one is used.</summary>
    public List<WeaponVisualConfig> WeaponVisualConfigs = [new()];
    /// <summary>
    /// Remembers that this attack has set the animator's flag, so that only then it is cleared at
    /// the end.
    /// </summary>
    private bool _setOverwatch;

    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.CanHandleDeadCasterUnit);
    /// <summary>
    /// Depends on the chosen weapon, so it is null until PickWeapon has found one.
    /// </summary>
    public override AbilitySoundConfig? GetSoundConfigToUse() => _weaponWeaponVisualConfig?.SoundConfig;
    public override bool HideSoundConfigInEditor() => true;
    protected virtual IEnumerator OptionalActionsAfterRotation() { yield break; }

    protected override IEnumerator ExecuteInternal()
    {
        (_shotsFired, _additionalHitsFinished, _delay) = (0, false, 0);
        _weaponWeaponVisualConfig = PickWeapon();
        // Without a weapon the attack ends here: the caster neither turns nor plays a clip.
        if (_weaponWeaponVisualConfig == null) yield break;
        var damage = GetGroupMessage(GroupType.NormalAttack_AtomicDamage)?.GetGroupMessage(GroupType.Damage)?.GetStepMessage(StepType.UnitDamaged);
        // An automatic attack from overwatch is recognised by the effect that is named in its
        // damage message. The pose is set before the turn and kept until the additional hits are
        // over.
        if (damage != null && damage.Tags.TryGetValue(TagKey.Effect_Type, out var effect) && effect == (int)EffectType.Overwatch_AutoAttack)
        {
            _setOverwatch = true;
            Caster.SetAnimatorParameter("OverwatchPosition", true);
            Caster.Animator?.Play("Guard");
        }
        yield return TurnToTarget(_weaponWeaponVisualConfig);
        yield return AfterRotationExecuteInternal();
    }

    protected virtual IEnumerator TurnToTarget(WeaponVisualConfig weapon) => Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget(weapon.CorrectForHandedness);

    protected virtual IEnumerator AfterRotationExecuteInternal()
    {
        var (weapon, flow) = (_weaponWeaponVisualConfig, Utils.Flow);
        // A target that is a tile becomes null in the cast. If there is no anchor, the parts keep
        // their direction.
        if (VisualElements.Length > 0 && InitialTarget != null
            && Utils.Effects.Instantiate.GetSpawnTransform(weapon!.MeleeHitPosition, InitialTarget as UnitView) is { } anchor)
        {
            foreach (var name in VisualElements) Caster.GetVisualElement(name)?.Transform.LookAt(anchor.Position);
        }
        yield return OptionalActionsAfterRotation();
        yield return flow.Wait.WaitUntilEndOfCurrentTransition(Caster);
        if (HitTargets.FirstOrDefault() is { } blow && blow.GetStepMessage(StepType.UnitDamaged) is { } hit) BattleFeel.ShowBonus(Views, Caster, Utils.Board.Units.Get(blow), hit);
        // Set before the clip starts, so that the figures know the number of hits from its
        // beginning.
        foreach (var figure in Caster.PooledView?.Recoil.Figures ?? []) figure.Blows = HitTargets.Count;
        Utils.Actions.Animate.PlayCasterAbilityAnimationNow(
            Caster.GetOverrideNormalAttackAnimation() ?? weapon!.AnimationType, weapon!.GetTimelineIfEnabled(), allowDying: true);
        // Gives the clip a frame to start before the coroutines below ask for the number of its
        // events.
        yield return null;
        yield return flow.Wait.WaitWhileArriving(Caster);
        // Each kind of event has its own coroutine, because they can come in any order, and
        // waiting for one must not delay another.
        flow.Wait.StartManagedCoroutine(TriggerAnimationEvents(HIT_ANIMATION_EVENT, _ => InitialTarget?.Transform!.GetInChildren<Animator>().FirstOrDefault()?.Trigger("Hit")));
        flow.Wait.StartManagedCoroutine(TriggerAnimationEvents(FIRE_EVENT, OnCasterAnimationEventInternal));
        flow.Wait.StartManagedCoroutine(TriggerAnimationEvents(FIRE_REMAINING_EVENT, OnCasterAnimationEventInternal));
        // Runs beside the coroutines above. If there are no additional hits, the list is empty and
        // the flag below is set without them.
        yield return flow.Execute.ExecuteAndWaitForMessagesInParallel(
            GetGroupMessage(GroupType.NormalAttack_AtomicDamage)?.GetGroupMessages(GroupType.EffectAdditionalHits) ?? []);
        if (_setOverwatch) Caster.SetAnimatorParameter("OverwatchPosition", false);
        (_setOverwatch, _additionalHitsFinished) = (false, true);
        yield return flow.Wait.WaitForCasterAbilityAnimationToFinish();
    }

    /// <summary>Whether the ability has a kind of damage that may fit none of its owner's weapons.</summary>
    protected virtual bool HasOwnDamage => false;

    /// <summary>Returns the weapon for this attack, according to the battle.</summary>
    protected virtual WeaponVisualConfig? PickWeapon()
    {
        // Without the battle's info message there is no weapon, and ExecuteInternal stops.
        if (GetInfoMessage(0) is not { } info) return null;
        var isMelee = Utils.Stream.Info.GetInt(info, TagKey.Attack_Weapon_IsMelee) == 1;
        var isSpecial = Caster.GetForceUseSpecialWeapon() || Utils.Stream.Info.GetInt(info, TagKey.Attack_Weapon_Use_Special) == 1;
        // Only a ranged attack on a unit can be far. For melee attacks and tiles the value is
        // false, which prefers weapons without IsRange3.
        var isFar = !isMelee && InitialTarget is UnitView target && Utils.Board.Geometry.GetDistance(Caster, target) > FarTarget;
        return GetWeapon(Utils.Actions.Attack.GetAttackDamageProfile(info), isMelee, isSpecial, true, isFar);
    }

    // Parameters with the value null are ignored.

    public WeaponVisualConfig? GetWeapon(
        DamageProfileType damageProfile, bool? isMelee = null, bool? isSpecial = null, bool? useFallback = true, bool? isRange3 = null)
    {
        if (FindWeaponVisualConfig(damageProfile, isMelee, isSpecial, isRange3) is { } weapon) return weapon;
        var kind = isMelee switch { true => "melee ", false => "ranged ", _ => "" };
        // Additional attacks by abilities name no damage profile, so any weapon can be used.
        if (damageProfile != DamageProfileType.None && !HasOwnDamage) KalnViewLogger.Log(
            $"No {kind}weapon visual config found on unit {Caster?.UnitId} for Brem_NormalAttack with damage profile {damageProfile}", LogTopic.BattleVisuals,
            LogLevel.Warning);
        // Only an explicit false forbids the fallback; null allows it. If isMelee is null, a
        // ranged weapon is preferred.
        return useFallback == false ? null : GetFallbackWeaponVisualConfig(isMelee ?? false);
    }

    public WeaponVisualConfig? FindWeaponVisualConfig(DamageProfileType damageProfile, bool? isMelee = null, bool? isSpecial = null, bool? isRange3 = null)
    {
        // A parameter that is null is replaced by the weapon's own value, so the comparison is
        // true for every weapon.
        var fitting = WeaponVisualConfigs.FindAll(weapon => weapon.DamageProfile == damageProfile && weapon.IsMelee == (isMelee ?? weapon.IsMelee)
            && weapon.IsSpecial == (isSpecial ?? weapon.IsSpecial));
        // The range is a wish and no condition: if no fitting weapon has the wanted IsRange3, the
        // first fitting one is taken.
        return fitting.Find(weapon => weapon.IsRange3 == (isRange3 ?? weapon.IsRange3)) ?? fitting.FirstOrDefault();
    }

    /// <summary>
    /// Ignores the damage profile. The result is null only if the unit has no weapons at all.
    /// </summary>
    public WeaponVisualConfig? GetFallbackWeaponVisualConfig(bool isMelee) =>
        WeaponVisualConfigs.Find(weapon => weapon.IsMelee == isMelee) ?? WeaponVisualConfigs.FirstOrDefault();

    protected override void OnCasterAnimationEventInternal(string eventName)
    {
        // The weapon can't be null here, because the coroutines that lead to this method start
        // only after one was found. The number of shots rises with each "fire", even if no target
        // is left.
        if (_weaponWeaponVisualConfig!.OnlyOneProjectile) AttackWithOnlyOneProjectile();
        else if (eventName == FIRE_EVENT) AttackTarget(_shotsFired++, 0, false);
        else AttackRemainingTargets();
    }

    protected virtual void AttackTarget(int index, float delay, bool executeAllRemainingHits)
    {
        if (_weaponWeaponVisualConfig is not { } weapon) return;
        // HitNextTarget gets no index, so for a direct hit the number from the caller has no
        // influence on the target.
        if (weapon.AttackProjectile == null)
        {
            HitNextTarget(
                weapon.MeleeHitEffect, delay, false, weapon.MinimumCameraShake, weapon.MinimumCameraShakeStrength, weapon.HitEffectScale, weapon.MeleeHitPosition,
                executeAllRemainingHits);
            return;
        }
        // Added up, because remaining shots are all spawned in the same frame and would otherwise
        // fly together.
        _delay += delay;
        // Events beyond the last target find nothing and fire no shot.
        if (TryGetTargetByNumber(index) is not { } target) return;
        Utils.Effects.Projectiles.SpawnProjectileByNumber(
            HitTargets, index, Caster.GetPivotPoint(GetPivotPointFromWeapon(weapon, index)), weapon.AttackProjectile, true, GetProjectileInfo(weapon, target),
            executeAllRemainingHits, () =>
            {
                OnTargetHit(target);
                Utils.Effects.Camera.PlayCameraShake(weapon.MinimumCameraShake, weapon.MinimumCameraShakeStrength);
            });
    }

    protected override IEnumerator OnTargetHitInternal(UnitView target, GroupMessage targetGroup)
    {
        // Leads to the same check that projectiles use at their impact. As this is an iterator, it
        // runs only when the caller advances it.
        OnTargetHit(targetGroup);
        yield break;
    }

    private void AttackRemainingTargets()
    {
        // The loop itself moves _shotsFired on. With five targets, two shots fired and a delay of
        // 0.1, the indices 2, 3 and 4 get 0, 0.1 and 0.1, which _delay turns into 0, 0.1 and 0.2
        // seconds for projectiles.
        for (var first = _shotsFired; _shotsFired < HitTargets.Count; _shotsFired++)
            AttackTarget(_shotsFired, _shotsFired == first ? 0 : _weaponWeaponVisualConfig!.DelayBetweenRemainingShots, false);
    }

    private void AttackWithOnlyOneProjectile()
    {
        // The shot flies to the first target, and its impact also plays the hits of the others.
        AttackTarget(0, 0, true);
        _shotsFired = HitTargets.Count;
    }

    /// <summary>Plays the messages after the attack, when the last target was hit and all additional hits were shown.</summary>
    private void OnTargetHit(GroupMessage target)
    {
        // Only the last target in the list starts the remaining messages; the hits before it
        // change nothing here.
        if (HitTargets.Count > 0 && target == HitTargets[^1]) Run(ExecuteRemainingMessagesAfterAdditionalHitsDone());

        IEnumerator ExecuteRemainingMessagesAfterAdditionalHitsDone()
        {
            while (!_additionalHitsFinished) yield return null;
            // Asked again after the wait, because the visuals may have ended in the meantime.
            if (IsExecuting()) ExecuteRemainingMessages();
        }
    }

    private IEnumerator TriggerAnimationEvents(string eventName, Action<string> act)
    {
        // Waits for the first, second and further occurrence in turn. A clip without this event
        // ends the loop at once, and nothing is triggered.
        for (var i = 0; i < Utils.Flow.Wait.GetCountOfAnimationEvent(Caster, eventName); i++)
        {
            yield return Utils.Flow.Wait.WaitForGenericAnimationEvent(Caster, eventName, i);
            act(eventName);
        }
    }
}
