/*
 * Keeps a smoke loop running that sends a projectile from the owner along the frightened units and
 * back. FearedInterrogatorEffectVisuals adds and removes the targets, and each change restarts the
 * loop with the new list. ReceiveEffectInternal has to set the owner first, because without one a
 * target is not recorded. Two smokes on the owner take turns: one for when there are no targets, a
 * smaller one for when there are.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Smoke runs from the owner past all frightened enemies and back.</summary>
[Shows(EffectType.FearedInterrogator_Owner)]
public sealed class FearedInterrogatorEffectOwnerVisuals : DefaultUnitEffectVisuals
{
    public ProjectileAnimationEventConfig Projectile = null!;
    public float DelayBetweenSmokes = 0.5f;
    public SceneObject? BackpackSmoke;
    private const float HeightOffset = 0.5f;
    private List<UnitView> _targets = [];
    private UnitView? _valdrek;
    private MultiTargetProjectile? _current;
    private ParticleSystem? _smokeBackpack, _smokeBackpackAlt;

    internal override void SetArt(Element element) => (Projectile, BackpackSmoke) = (AbilityArt.Smoke(Element.Psychic), AbilityArt.BackpackSmoke(Element.Psychic, Transform.Parent!));

    public void AddTargetToList(UnitView newTarget)
    {
        if (_valdrek!.IsNullOrDisposed()) return;
        _targets.Add(newTarget);
        // The values are calculated anew for the whole list, so that the smoke passes the units in
        // order along the arc, highest value first. Removing a unit keeps this order and needs no
        // sorting.
        var facing = Utils.Board.Geometry.GetFacingValuesForArcSingleSide(_valdrek, _targets);
        _targets = [.. _targets.OrderByDescending(target => facing.GetValueOrDefault(target))];
        Restart();
    }

    public void RemoveTargetFromList(UnitView oldTarget)
    {
        if (_valdrek!.IsNullOrDisposed()) return;
        _targets.Remove(oldTarget);
        Restart();
    }

    protected override IEnumerator ReceiveEffectInternal()
    {
        // The owner has to be known before FindSmoke runs, which returns null without one.
        _valdrek = Utils.Board.Units.Get(TagKey.Effect_SourceId);
        (_smokeBackpack, _smokeBackpackAlt) = (FindSmoke("RightSmoke", 1), FindSmoke("RightSmokeAlt", 0.6f));
        Restart();
        yield return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        yield return base.LoseEffectInternal();
        if (_valdrek!.IsNullOrDisposed()) yield break;
        StopAll();
        Utils.Effects.Particles.Play(_smokeBackpack);
    }

    protected override void OnDisabled()
    {
        StopAll();
        CleanUp();
        Utils?.Effects.Particles.Play(_smokeBackpack);
    }

    private void Restart()
    {
        // The old loop has to end first, or two loops would send smoke at once.
        StopAll();
        Run(Smoke());
    }

    /// <summary>Returns the smoke on the owner. For a model without it, it is created at the back.</summary>
    /// <param name="size">The size. It is smaller while the rest of the smoke runs from enemy to enemy.</param>
    private ParticleSystem? FindSmoke(string element, float size)
    {
        if (_valdrek == null) return null;
        // A created smoke is stored under the element's name, so the next search finds it instead
        // of creating a second one.
        if (_valdrek.GetVisualElement(element) == null && Utils.Effects.Instantiate.InstantiateEffectOn(BackpackSmoke, _valdrek, UnitViewPivotPoint.Chest) is { } made)
        {
            made.Transform.LocalScale = new(size);
            // The offset is turned with the unit, so the smoke sits behind its back whichever way
            // it faces.
            made.Transform.Position += Vector3.Transform(new(0, 0.8f, -0.5f), _valdrek.ObjectTransform.Rotation);
            _valdrek.AddVisualElement(element, made);
        }
        return _valdrek.GetVisualElement(element)?.Get<ParticleSystem>();
    }

    private IEnumerator Smoke()
    {
        // A projectile from the previous loop still follows the old targets, so it is faded out.
        CleanUp();
        while (!_valdrek!.IsNullOrDisposed())
        {
            var (shown, hidden) = _targets.Count == 0 ? (_smokeBackpack, _smokeBackpackAlt) : (_smokeBackpackAlt, _smokeBackpack);
            Utils.Effects.Particles.Stop(hidden);
            Utils.Effects.Particles.Play(shown);
            if (_targets.Count > 0)
            {
                // With targets A and B the path is owner, A, B, owner. A projectile that finishes
                // clears the field only if it is still the current one, so a late one can't drop
                // the reference to its successor.
                _current = Utils.Effects.Projectiles.SpawnMultiTargetProjectileFollowingSpline(
                    [_valdrek!, .. _targets, _valdrek!], Projectile, _valdrek!.GetPivotPoint(UnitViewPivotPoint.WeaponTip2).Position, UnitViewPivotPoint.Base, HeightOffset,
                    onFinished: finished => _current = _current == finished ? null : _current);
            }
            // Even with a delay of zero, each round takes at least one frame, so the loop can't
            // block the game.
            yield return null;
            yield return Utils.Flow.Wait.WaitForSeconds(DelayBetweenSmokes);
        }
    }

    private void CleanUp()
    {
        if (_current != null) Utils?.Effects.Fade.FadeOutAndDestroy(_current.SceneObject);
        _current = null;
    }
}
