using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// Base classes for similar abilities. Most of those need only a single line to choose the element, the object and the move.

/// <summary>Active abilities that summon other units.</summary>
/// <param name="apart">The seconds after which the next unit comes; null to wait until the previous one has arrived.</param>
public abstract class CallingVisuals(Arrival way = Arrival.FromGround, float? apart = null) : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Summon(way, apart: apart);
}

/// <summary>Summons units that attack at once.</summary>
/// <inheritdoc cref="CallingVisuals(Arrival, float?)"/>
public abstract class AssaultVisuals(Arrival way, float apart) : CallingVisuals(way, apart)
{
    protected override IEnumerator Show()
    {
        yield return base.Show();
        yield return Assault();
    }
}

/// <summary>The caster turns to all affected units instead of his target, because that is often himself.</summary>
public abstract class AddressingVisuals(Move move) : StyledAbilityVisuals(move)
{
    protected override IEnumerator TurnToAim()
    {
        Vector3[] others = [.. GetConcerned().Select(other => other.Element).Concat(HitTargets.Select(PlaceOf)).Distinct().Where(other => other != null && other != Caster).Select(other => other.Position)];
        var middle = others.Aggregate(default(Vector3), (sum, place) => sum + place) / Math.Max(1, others.Length);
        // If the units stand all around him, he doesn't turn.
        return others.Length == 0 ? base.TurnToAim() : Vector3.Distance(middle, Caster.Position) < 0.2f ? Enumerable.Empty<object>().GetEnumerator() : Utils.Actions.Rotate.WaitForCasterRotationTowards(middle);
    }
}

/// <summary>Shots or hits at the units around the caster, who turns to the first of them.</summary>
public abstract class FiringAroundVisuals : StyledAbilityVisuals
{
    protected override IEnumerator TurnToAim() => HitTargets.Select(PlaceOf).FirstOrDefault(place => place != null && place != Caster) is { } first
        ? Utils.Actions.Rotate.WaitForCasterRotationTowards(first) : base.TurnToAim();
}

/// <summary>Abilities with so much light that the edges of the screen flash.</summary>
public abstract class FlashingVisuals(Move move = Move.None) : StyledAbilityVisuals(move)
{
    protected override void Animate()
    {
        base.Animate();
        Utils.Effects.UI.ShowFlashVignette(Caster, Element);
    }
}

/// <summary>Hits around the caster from one target to the next. Each hit has its own swing, so that it never comes while the weapon is elsewhere.</summary>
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

/// <summary>Abilities with a bird of prey.</summary>
public abstract class FalconryVisuals : StyledAbilityVisuals
{
    private const float RiseTime = 0.3f, Smallest = 0.2f;

    /// <summary>Lets the bird rise from its owner's arm. It grows, as if it came closer to the camera.</summary>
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

    /// <summary>The direction to the last target.</summary>
    protected Vector3 Way => Caster.IsNullOrDisposed() || HitTargets.Select(PlaceOf).LastOrDefault(place => place != null) is not { } last ? default
        : ((last.Position - Caster.Position) with { Y = 0 }).NormalizedOrZero();
}

/// <summary>Passive abilities that summon other units.</summary>
/// <inheritdoc cref="StyledPassiveVisuals(bool)"/>
/// <param name="apart">The seconds after which the next unit comes; null to wait until the previous one has arrived.</param>
public abstract class SummoningVisuals(Arrival way = Arrival.FromGround, bool acts = false, float? apart = null) : StyledPassiveVisuals(acts)
{
    protected override IEnumerator Show() => Summon(way, apart: apart);
}

/// <summary>Summons units from the ground, who turn to the caster.</summary>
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

/// <summary>Passive abilities that revive dead units.</summary>
public abstract class RevivingVisuals(bool acts = false) : StyledPassiveVisuals(acts)
{
    protected override IEnumerator Show() => Revive();
}

/// <summary>Passive abilities with an explosion, mostly at the unit's death.</summary>
public abstract class BurstingVisuals : StyledPassiveVisuals
{
    protected override string SoundName => "explosion";

    protected override IEnumerator Show()
    {
        // The ability is also reported when the explosive is placed, but explodes later.
        if (HitTargets.Count == 0 && !Caster.IsNullOrDisposed() && !Caster.IsDead()) yield break;
        // The thing is small, so that the player sees who bursts.
        yield return Utils.Flow.Wait.WaitForSeconds(ShowThing(Caster, Gesture.Spring, 0.5f));
        yield return Wave(Caster);
    }
}

/// <summary>Passive abilities that redirect a hit to another unit.</summary>
public abstract class DivertingVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        if (GetAttacker() is { } attacker) Caster.LookAt(attacker);
        return Divert();
    }

    /// <summary>The attacker; null if the caster is gone or the attacker is unknown.</summary>
    protected AUnitView? GetAttacker() => GetStepMessage(StepType.TransferDamage) is { } transfer && Utils.Stream.Info.GetUnit(transfer, TagKey.Caster_Id) is { IsDisposed: false } attacker
        && !Caster.IsNullOrDisposed() && attacker != Caster ? attacker : null;
}

/// <summary>Passive abilities with which the caster strikes. He turns first, and the effects wait for the right moment of his clip.</summary>
/// <param name="attacks">Whether he plays his normal attack.</param>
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

/// <summary>Passive abilities that send a light to all units that they help.</summary>
public abstract class BlessingVisuals(bool acts = false) : StyledPassiveVisuals(acts)
{
    protected override IEnumerator Show() => Bless();
}

/// <summary>Counterattacks at close range.</summary>
/// <inheritdoc cref="AnsweringVisuals(bool)"/>
public abstract class StrikingBackVisuals(bool attacks = false) : AnsweringVisuals(attacks)
{
    protected override IEnumerator Show() => Blow();
}

/// <summary>Passive abilities that throw pieces from the attack's target to other places, including empty tiles.</summary>
public abstract class FlyingOnVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Scatter(RootGroup.Parent is { InitialTarget: { } hit } ? Views.GetBoardElementView(hit) : GetInitialTarget());
}

/// <summary>Passive abilities that let units disappear and appear elsewhere.</summary>
public abstract class SteppingVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => GetStepMessage(StepType.ChangePosition) != null;
    protected override IEnumerator Show() => Swap();
}

/// <summary>Effects that bind two units. They are connected by a line, and the same symbol appears over both.</summary>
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

/// <summary>Effects whose light stays until they end. There is another sound at the end, unless the unit is dead.</summary>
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

/// <summary>Passive abilities with a double of the caster made of light, which attacks the targets with his weapon.</summary>
public abstract class HauntingVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show() => Haunt();
}

/// <summary>Effects that give the unit another pose, and some of them also a light.</summary>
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

/// <summary>Effects that show something on the unit's body until they end.</summary>
public abstract class WearingEffectVisuals : StyledEffectVisuals
{
    private SceneObject? _worn;

    protected SceneObject? Worn => _worn;

    /// <summary>Whether the object is shown only while the effect is active.</summary>
    protected virtual bool IsWornWhileActive => false;

    /// <summary>Whether the object fades in and out.</summary>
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
            // An object that is fading out no longer counts, because the unit may get the effect again meanwhile.
            Utils.Effects.Fade.FadeOutAndDestroy(_worn);
            _worn = null;
        }
        TakeOff();
        return base.LoseEffectInternal();
    }

    /// <summary>The object is removed, because the model may be reused for another unit.</summary>
    protected override void OnDestroyed() => TakeOff();

    protected virtual void TakeOff()
    {
        if (_worn != null) EffectPool.Release(_worn);
        _worn = null;
    }

    /// <summary>Creates a light around the unit's feet in the colour of the element.</summary>
    protected SceneObject? Glow(UnitView? unit) => Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.Glow(Element), unit, UnitViewPivotPoint.Base);

    private void Wear()
    {
        if (_worn != null || TargetUnit.IsNullOrDisposed()) return;
        _worn = PutOn(TargetUnit);
        if (Fades) Utils.Effects.Fade.FadeIn(_worn);
    }
}

/// <summary>Effects that surround the unit with light and have no other mark.</summary>
public abstract class GlowingEffectVisuals : WearingEffectVisuals
{
    protected override SceneObject? PutOn(UnitView? unit) => Glow(unit);
}

// Abilities that differ only in their content.

public abstract class BlessAbilityVisuals() : StyledAbilityVisuals(Move.Bless);

public abstract class AimAbilityVisuals() : StyledAbilityVisuals(Move.Aim);

/// <summary>Abilities with which the caster only prepares an attack. He changes his pose but hits no target yet.</summary>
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
