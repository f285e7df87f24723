using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// What many abilities have in common. Most of them are one line then: their element, their thing, and how.

/// <summary>Others join because somebody calls them.</summary>
/// <param name="apart">So many seconds later the next one comes; without it, once the one before stands.</param>
public abstract class CallingVisuals(Arrival way = Arrival.FromGround, float? apart = null) : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Summon(way, apart: apart);
}

/// <summary>They come to attack.</summary>
/// <inheritdoc cref="CallingVisuals(Arrival, float?)"/>
public abstract class AssaultVisuals(Arrival way, float apart) : CallingVisuals(way, apart)
{
    protected override IEnumerator Show()
    {
        yield return base.Show();
        yield return Assault();
    }
}

/// <summary>The caster looks at all whom it concerns, and not where it was aimed: that is often himself.</summary>
public abstract class AddressingVisuals(Move move) : StyledAbilityVisuals(move)
{
    protected override IEnumerator TurnToAim()
    {
        Vector3[] others = [.. GetConcerned().Select(other => other.Element).Concat(HitTargets.Select(PlaceOf)).Distinct().Where(other => other != null && other != Caster).Select(other => other.Position)];
        var middle = others.Aggregate(default(Vector3), (sum, place) => sum + place) / Math.Max(1, others.Length);
        // Those who stand all around him are not in any direction.
        return others.Length == 0 ? base.TurnToAim() : Vector3.Distance(middle, Caster.Position) < 0.2f ? Enumerable.Empty<object>().GetEnumerator() : Utils.Actions.Rotate.WaitForCasterRotationTowards(middle);
    }
}

/// <summary>Shots or blows at those around the caster, who makes ready towards the first of them.</summary>
public abstract class FiringAroundVisuals : StyledAbilityVisuals
{
    protected override IEnumerator TurnToAim() => HitTargets.Select(PlaceOf).FirstOrDefault(place => place != null && place != Caster) is { } first
        ? Utils.Actions.Rotate.WaitForCasterRotationTowards(first) : base.TurnToAim();
}

/// <summary>So bright that the screen's edges flash as the caster lets go.</summary>
public abstract class FlashingVisuals(Move move = Move.None) : StyledAbilityVisuals(move)
{
    protected override void Animate()
    {
        base.Animate();
        Utils.Effects.UI.ShowFlashVignette(Caster, Element);
    }
}

/// <summary>Around the caster from one to the next. Each blow has a swing of its own, so that nobody is hurt while the weapon is elsewhere.</summary>
public abstract class SwingingVisuals : FiringAroundVisuals
{
    private const float AfterBlow = 0.05f;

    protected override IEnumerator Show()
    {
        foreach (var blow in HitTargets.Where(IsLeft).OrderBy(target => AngleOf(PlaceOf(target))).ToArray())
        {
            yield return Utils.Flow.Wait.WaitForSeconds(ShowThing(PlaceOf(blow), Gesture.Cut, 0.8f));
            Crash(PlaceOf(blow), 0.6f);
            Strike(blow, "burst", 0.85f);
            yield return Utils.Flow.Wait.WaitForSeconds(AfterBlow);
        }
    }
}

/// <summary>A bird of prey that its master lets go.</summary>
public abstract class FalconryVisuals : StyledAbilityVisuals
{
    private const float RiseTime = 0.3f, Smallest = 0.2f;

    /// <summary>From the master's arm into the air. It grows on its way, as if it came closer to the eye.</summary>
    protected IEnumerator TakeOff(Vector3 to, Vector3 way, float size)
    {
        if (Caster.IsNullOrDisposed()) yield break;
        var from = Caster.GetPivotPoint(UnitViewPivotPoint.WeaponTip).Position;
        var bird = Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Fly), from, Turn.Towards(way), true, size * Smallest);
        try
        {
            yield return AbilityVisualsUtils.MoveActions.Over(RiseTime, share =>
            {
                if (bird != null) (bird.Transform.Position, bird.Transform.LocalScale) = (Vector3.Lerp(from, to, share), new(size * float.Lerp(Smallest, 1, share)));
            });
        }
        finally
        {
            EffectPool.Release(bird);
        }
    }

    /// <summary>Towards the last one in line.</summary>
    protected Vector3 Way => Caster.IsNullOrDisposed() || HitTargets.Select(PlaceOf).LastOrDefault(place => place != null) is not { } last ? default
        : ((last.Position - Caster.Position) with { Y = 0 }).NormalizedOrZero();
}

/// <summary>Others join.</summary>
/// <inheritdoc cref="StyledPassiveVisuals(bool)"/>
/// <param name="apart">So many seconds later the next one comes; without it, once the one before stands.</param>
public abstract class SummoningVisuals(Arrival way = Arrival.FromGround, bool acts = false, float? apart = null) : StyledPassiveVisuals(acts)
{
    protected override IEnumerator Show() => Summon(way, apart: apart);
}

/// <summary>They come out of the ground, and look at whoever has brought them there.</summary>
/// <inheritdoc cref="CallingVisuals(Arrival, float?)"/>
public abstract class SurfacingVisuals(float? apart = null) : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Summon(then: LookBack, apart: apart);

    private IEnumerator LookBack(GroupMessage arrival)
    {
        if (Utils.Board.Units.Get(arrival) is { IsDisposed: false } newcomer && !HasFallen) newcomer.LookAt(Caster);
        yield break;
    }
}

/// <summary>The fallen get up.</summary>
public abstract class RevivingVisuals(bool acts = false) : StyledPassiveVisuals(acts)
{
    protected override IEnumerator Show() => Revive();
}

/// <summary>It bursts, mostly as it dies.</summary>
public abstract class BurstingVisuals : StyledPassiveVisuals
{
    protected override string SoundName => "explosion";

    protected override IEnumerator Show()
    {
        // It also says when it is laid, and bursts later.
        if (HitTargets.Count == 0 && !Caster.IsNullOrDisposed() && !Caster.IsDead()) yield break;
        yield return Utils.Flow.Wait.WaitForSeconds(ShowThing(Caster, Gesture.Spring));
        yield return Wave(Caster);
    }
}

/// <summary>Somebody takes a blow that was meant for another.</summary>
public abstract class DivertingVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        if (GetAttacker() is { } attacker) Caster.LookAt(attacker);
        return Divert();
    }

    /// <summary>None where the caster is gone, or has not been told who struck.</summary>
    protected AUnitView? GetAttacker() => GetStepMessage(StepType.TransferDamage) is { } transfer && Utils.Stream.Info.GetUnit(transfer, TagKey.Caster_Id) is { IsDisposed: false } attacker
        && !Caster.IsNullOrDisposed() && attacker != Caster ? attacker : null;
}

/// <summary>The caster strikes by himself: he turns, and all waits until his clip lets go.</summary>
/// <param name="attacks">He is seen to attack as always.</param>
public abstract class AnsweringVisuals(bool attacks = false) : StyledPassiveVisuals
{
    protected override AbilityVisualsConfig Config => new(AbilityVisualsOption.DoesntWaitForAllIdleUnitsAfterExecution);

    protected override void Animate()
    {
        if (attacks) Utils.Actions.Animate.PlayCasterNormalAttackAnimationNow();
        else Utils.Actions.Animate.PlayCasterPassiveAbilityAnimationNow();
    }

    protected override IEnumerator MakeReady()
    {
        if (HitTargets.Count == 0) yield break;
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowardsInitialTarget();
        yield return LetGo();
    }
}

/// <summary>Light goes to all whom it helps.</summary>
public abstract class BlessingVisuals(bool acts = false) : StyledPassiveVisuals(acts)
{
    protected override IEnumerator Show() => Bless();
}

/// <summary>An answer from near.</summary>
/// <inheritdoc cref="AnsweringVisuals(bool)"/>
public abstract class StrikingBackVisuals(bool attacks = false) : AnsweringVisuals(attacks)
{
    protected override IEnumerator Show() => Blow();
}

/// <summary>Pieces fly on from whom the attack has hit, also to where nobody stands.</summary>
public abstract class FlyingOnVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Scatter(RootGroup.Parent is { InitialTarget: { } hit } ? Views.GetBoardElementView(hit) : GetInitialTarget());
}

/// <summary>Those who are moved are gone here, and there again.</summary>
public abstract class SteppingVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.ChangePosition) != null;
    protected override IEnumerator Show() => Swap();
}

/// <summary>A line holds the two together as long as the bond does, and the same sign comes over both.</summary>
public abstract class BindingEffectVisuals(string pose = "") : PosingEffectVisuals(pose)
{
    private PersistentLineRenderer? _line;

    protected override IEnumerator ReceiveEffectInternal()
    {
        yield return base.ReceiveEffectInternal();
        ShowBond();
        if (_line == null && !TargetUnit.IsNullOrDisposed() && Utils.Stream.Info.GetUnit(Step, TagKey.BondEffect_BondedId) is { IsDisposed: false } other)
            _line = Utils.Effects.Instantiate.ShowLineRendererBetween(TargetUnit, other, AbilityArt.Line(Element));
    }

    protected override void TakeOff()
    {
        base.TakeOff();
        if (_line != null) EngineObject.Destroy(_line.SceneObject);
        _line = null;
    }
}

/// <summary>Its light stays until the effect is gone, and it is heard again when it leaves somebody who still stands.</summary>
public abstract class WaningEffectVisuals(string sound = "close") : GlowingEffectVisuals
{
    protected override bool Fades => true;

    protected override IEnumerator LoseEffectInternal()
    {
        if (TargetUnit is { IsDisposed: false } unit && !unit.IsDead() && !HasAnotherEffect) Leave(unit);
        return base.LoseEffectInternal();
    }

    protected virtual void Leave(UnitView unit) => Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(sound));
}

/// <summary>Somebody of light stands beside the victims, strikes with the caster's weapon, and is gone.</summary>
public abstract class HauntingVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Haunt();
}

/// <summary>Whoever has the effect stands differently until it is gone, and some have a light about them.</summary>
public abstract class PosingEffectVisuals(string pose) : WearingEffectVisuals
{
    protected virtual string Pose => pose;
    protected override SceneObject? PutOn(UnitView? unit) => null;

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (Pose != "" && !TargetUnit.IsNullOrDisposed()) TargetUnit.SetAnimatorParameter(Pose, true);
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (Pose != "" && !TargetUnit.IsNullOrDisposed() && !HasAnotherEffect) TargetUnit.SetAnimatorParameter(Pose, false);
        return base.LoseEffectInternal();
    }
}

/// <summary>Something that the unit has about its body until the effect is gone.</summary>
public abstract class WearingEffectVisuals : StyledEffectVisuals
{
    private SceneObject? _worn;

    protected SceneObject? Worn => _worn;

    /// <summary>Otherwise also while the effect does nothing for anybody.</summary>
    protected virtual bool IsWornWhileActive => false;

    /// <summary>Otherwise it comes and goes at once.</summary>
    protected virtual bool Fades => false;

    protected abstract SceneObject? PutOn(UnitView? unit);

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (!IsWornWhileActive) Wear();
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator ActivateEffectInternal()
    {
        if (IsWornWhileActive) Wear();
        return base.ActivateEffectInternal();
    }

    protected override IEnumerator DeactivateEffectInternal()
    {
        if (IsWornWhileActive) TakeOff();
        return base.DeactivateEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (HasAnotherEffect) return base.LoseEffectInternal();
        if (Fades)
        {
            // What still dies down is worn no more: the unit may get the effect again meanwhile.
            Utils.Effects.Fade.FadeOutAndDestroy(_worn);
            _worn = null;
        }
        TakeOff();
        return base.LoseEffectInternal();
    }

    /// <summary>The next unit may get the same body.</summary>
    protected override void OnDestroyed() => TakeOff();

    protected virtual void TakeOff()
    {
        if (_worn != null) EffectPool.Release(_worn);
        _worn = null;
    }

    /// <summary>Light of its element around the feet.</summary>
    protected SceneObject? Glow(UnitView? unit) => Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.Glow(Element), unit, UnitViewPivotPoint.Base);

    private void Wear()
    {
        if (_worn != null || TargetUnit.IsNullOrDisposed()) return;
        _worn = PutOn(TargetUnit);
        if (Fades) Utils.Effects.Fade.FadeIn(_worn);
    }
}

/// <summary>Whoever has it stands in its light: it is told by no sign.</summary>
public abstract class GlowingEffectVisuals : WearingEffectVisuals
{
    protected override SceneObject? PutOn(UnitView? unit) => Glow(unit);
}

// Abilities that differ in nothing but what their content says.

public abstract class BlessAbilityVisuals() : StyledAbilityVisuals(Move.Bless);

public abstract class AimAbilityVisuals() : StyledAbilityVisuals(Move.Aim);

/// <summary>Whoever only makes ready takes his stance, and strikes at nobody yet.</summary>
public abstract class PreparingVisuals : AimAbilityVisuals
{
    protected override bool RunsFirst => true;
}

public abstract class SummoningFromGroundVisuals : SummoningVisuals;

public abstract class SplashAbilityVisuals() : StyledAbilityVisuals(Move.Splash);

public abstract class CallingOnFootVisuals() : CallingVisuals(Arrival.OnFoot);

public abstract class CurseAbilityVisuals() : StyledAbilityVisuals(Move.Curse);

[Shows(TriggeredAbilityType.EnvGarrison)]
public class SummoningOnFootVisuals() : SummoningVisuals(Arrival.OnFoot);

public abstract class SummoningGrowingVisuals() : SummoningVisuals(Arrival.Growing);

public abstract class SummoningFromCasterVisuals() : SummoningVisuals(Arrival.FromCaster);

public abstract class BlowAbilityVisuals() : StyledAbilityVisuals(Move.Blow);

[Shows(ActiveAbilityType.Toadstool)]
public class CallingFromGroundVisuals : CallingVisuals;

public abstract class CallingFromCasterVisuals() : CallingVisuals(Arrival.FromCaster);

public abstract class ShotAbilityVisuals() : StyledAbilityVisuals(Move.Shot);

public abstract class ReelAbilityVisuals() : StyledAbilityVisuals(Move.Reel);

public abstract class BombardAbilityVisuals() : StyledAbilityVisuals(Move.Bombard);

public abstract class PulseAbilityVisuals() : StyledAbilityVisuals(Move.Pulse);

public abstract class CallingFromFarVisuals() : CallingVisuals(Arrival.FromFar);
