using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Attacks of single units that do more than the usual one: with the unit's own weapon, and all whom they reach are struck in turn.</summary>
[Shows(
    ActiveAbilityType.NormalAttack, ActiveAbilityType.RandomAttack, ActiveAbilityType.TemplarInitiateNormalAttack, ActiveAbilityType.FeederTendrils_NormalAttack,
    ActiveAbilityType.OptimizedGait_NormalAttack, ActiveAbilityType.TovrenHalsk_NormalAttack)]
public class SpecialNormalAttackVisuals : Brem_NormalAttackVisuals
{
    protected override bool StrikesInnerGroups => true;

    protected override WeaponVisualConfig? PickWeapon() =>
        base.PickWeapon() ?? GetFallbackWeaponVisualConfig(isMelee: Utils.Board.Geometry.GetDistance(Caster, GetInitialTarget()) <= 1);

    protected override IEnumerator OptionalActionsAfterRotation()
    {
        if (HitTargets.Count > 0) ShowMark();
        yield break;
    }

    /// <summary>Whose attack it is, as he raises his weapon.</summary>
    protected virtual void ShowMark()
    {
        if (Thing == "") return;
        ShowSign(SlightSign);
        Utils.Flow.Wait.StartManagedCoroutine(WithBlow());

        IEnumerator WithBlow()
        {
            var first = HitTargets[0];
            yield return Utils.Flow.Wait.WaitWhile(() => IsLeft(first));
            ShowBlow(PlaceOf(first));
        }
    }

    /// <summary>What strikes with the first blow. Small, since it is seen turn after turn.</summary>
    protected virtual void ShowBlow(IBoardElementView? struck) => ShowStruck(struck, 0.7f);
}

/// <summary>The arrow flies from his own bow, and none falls from the sky.</summary>
[Shows(ActiveAbilityType.ParthianArrowAttack)]
public sealed class ParthianArrowAttackVisuals : SpecialNormalAttackVisuals
{
    protected override void ShowBlow(IBoardElementView? struck) { }
}

/// <summary>With each blow fire leaps from the victim to all beside him.</summary>
[Shows(ActiveAbilityType.BlisteringAssault_NormalAttack)]
public sealed class BlisteringAssaultNormalAttackVisuals : SpecialNormalAttackVisuals
{
    protected override void ShowMark()
    {
        base.ShowMark();
        Utils.Flow.Wait.StartManagedCoroutine(Burn());
    }

    private IEnumerator Burn()
    {
        foreach (var target in HitTargets.DistinctBy(target => target.EntityId).ToArray())
        {
            if (PlaceOf(target) is not { } place) continue;
            yield return Utils.Flow.Wait.WaitWhile(() => IsLeft(target));
            ShowAt(place, "crash", 0.7f);
        }
    }
}

/// <summary>A rocket for each victim, and bolts for all further hits.</summary>
[Shows(ActiveAbilityType.AncientFury_NormalAttack)]
public sealed class AncientFuryNormalAttackVisuals : SpecialNormalAttackVisuals
{
    /// <summary>From near there is no way to fly: it is beside itself, and all around feel it.</summary>
    protected override void ShowBlow(IBoardElementView? struck)
    {
        ShowAt(Caster, "ring", 1.5f);
    }

    protected override void AttackTarget(int index, float delay, bool executeAllRemainingHits)
    {
        var usual = _weaponWeaponVisualConfig;
        if (usual?.AttackProjectile != null && TryGetTargetByNumber(index) is { } target && HitTargets.FindIndex(other => other.EntityId == target.EntityId) == index)
            _weaponWeaponVisualConfig = new()
            {
                AnimationType = usual.AnimationType, AttackProjectile = AbilityArt.Projectile(Element, isHeavy: true, Thing), AlignHitToProjectileDirection = true, HitEffectScale = usual.HitEffectScale,
                MinimumCameraShake = AbilityVisualsUtils.CameraShake.Minor, SoundConfig = usual.SoundConfig,
            };
        base.AttackTarget(index, delay, executeAllRemainingHits);
        _weaponWeaponVisualConfig = usual;
    }
}

[Shows(ActiveAbilityType.Shotsquall_NormalAttack)]
public sealed class ShotsquallNormalAttackVisuals : SpecialNormalAttackVisuals
{
    private const int Stray = 12;
    private const float Pause = 0.05f;

    /// <summary>None falls from the sky.</summary>
    protected override void ShowMark() { }

    /// <summary>Far more shots than those that hit, and all around the victims.</summary>
    protected override void AttackTarget(int index, float delay, bool executeAllRemainingHits)
    {
        base.AttackTarget(index, delay, executeAllRemainingHits);
        if (index > 0) return;
        foreach (var victim in HitTargets.Select(PlaceOf).Distinct()) Utils.Flow.Wait.StartManagedCoroutine(Spray(victim, Stray, Pause));
    }
}

[Shows(ActiveAbilityType.RighteousRepugnance_NormalAttack)]
public sealed class RighteousRepugnanceNormalAttackVisuals : SpecialNormalAttackVisuals
{
    protected override void ShowBlow(IBoardElementView? struck) => ShowThing(Caster, Gesture.Round, 0.7f);
}

/// <summary>There and back again.</summary>
[Shows(ActiveAbilityType.ProperKilly_NormalAttack)]
public sealed class ProperKilly_NormalAttackVisuals : SpecialNormalAttackVisuals
{
    protected override void ShowBlow(IBoardElementView? struck) => ShowThing(Caster, Gesture.Round);
}

/// <summary>The shock leaps from one to the next, beginning with whoever is nearest.</summary>
[Shows(ActiveAbilityType.ElectroShock_NormalAttack)]
public sealed class ElectroShock_NormalAttackVisuals : SpecialNormalAttackVisuals
{
    /// <summary>It leaves him here.</summary>
    private static readonly Vector3 _beforeCaster = new(0, 0, 0.6f);

    protected override IEnumerator ExecuteInternal()
    {
        if (GetGroupMessage(GroupType.NormalAttack_AtomicDamage) is not { } attack) yield break;
        var flow = Utils.Flow;
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget(false);
        ShowMark();
        Utils.Actions.Animate.PlayCasterNormalAttackAnimationNow();
        yield return flow.Wait.WaitForGenericAnimationEvent(Caster, FIRE_REMAINING_EVENT, delay1Frame: true);
        var blows = HitTargets.Where(IsLeft).ToList();
        yield return flow.Execute.ExecuteAndWaitForMessagesBefore(attack, blows);
        yield return flow.Execute.ExecuteAndWaitForAddUnitMessagesFromPassiveAbilities(attack);
        yield return Utils.Effects.Projectiles.WaitForJumpingArcToHitTargets(
            [.. Utils.Stream.Messages.SortByDistance(blows, Caster, useRealDistance: true, _beforeCaster)], AbilityArt.Projectile(Element), showDamageFlyoutOnHit: true, waitUntilProjectileHit: true);
    }
}

/// <summary>Brings its drone, or attacks like everybody else.</summary>
[Shows(ActiveAbilityType.RK36SniperDroneSquadAttack)]
public sealed class RK36SniperDroneSquadAttackVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Summon(Arrival.FromFar);
}

/// <summary>A knife, and gone again.</summary>
[Shows(ActiveAbilityType.HitAndRun)]
public sealed class HitAndRunVisuals : StyledAbilityVisuals
{
    protected override string SoundName => "slash";
    protected override IEnumerator Show() => Blow();
}

/// <summary>One more attack with the unit's own weapon.</summary>
[Shows(TriggeredAbilityType.MartialApotheosis, TriggeredAbilityType.MomentShackle_Attack, TriggeredAbilityType.HatefulAssault_ExtraAttack)]
public class ExtraAttackVisuals : StyledPassiveVisuals
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.NeedsNormalAttackVisuals);

    protected override IEnumerator Show()
    {
        if (HitTargets.Count == 0) yield break;
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        var profile = Utils.Actions.Attack.GetAttackDamageProfile(HitTargets[0].GetStepMessage(StepType.Info));
        yield return Utils.Actions.Attack.PlayCasterNormalAttackVisuals(
            HitTargets, profile, isMelee: Utils.Board.Geometry.GetDistance(Caster, GetInitialTarget()) <= 1, isSpecial: false);
    }
}

[Shows(ActiveAbilityType.Phantyx_NormalAttack)]
public sealed class Phantyx_NormalAttackVisuals : SpecialNormalAttackVisuals;
