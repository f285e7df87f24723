using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>A crow for each blow: it flies through its victim, and away over the board.</summary>
[Shows(ActiveAbilityType.MurderOfCrows)]
public sealed class MurderOfCrowsVisuals : StyledAbilityVisuals
{
    private const float Pause = 0.1f, Flight = 1.3f, Height = 1.6f, Reach = 15, Climb = 7;

    protected override IEnumerator Show()
    {
        var flying = 0;
        foreach (var target in HitTargets.Where(IsLeft).ToArray())
        {
            if (PlaceOf(target) is not { } place || Caster == null) continue;
            var (start, at) = (Caster.Position + new Vector3(0, Height * 2, 0), place.Position + new Vector3(0, Height, 0));
            var away = ((at - start) with { Y = 0 }).NormalizedOrZero() * Reach + new Vector3(0, Climb, 0);
            var body = Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Fly), start, Turn.Towards(away), true, this.Closeness);
            var crow = new SceneObject("Crow").Add<MurderOfCrowsBird>();
            (crow.birdTransform, crow.Time, crow.WaypointSpacing, crow.TargetReachedThreshold) = (body.Transform, Flight, 4, 1.3f);
            crow.SetTarget(at, start, at + away);
            flying++;
            crow.StartFlying(() =>
            {
                flying--;
                Strike(target);
            }).OnDone(() =>
            {
                EffectPool.Release(body);
                Destroy(crow.SceneObject);
            });
            yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        }
        // A flight that ends with its battle strikes nobody any more.
        for (var left = Flight; flying > 0 && left > 0; left -= BattleTime.DeltaTime) yield return null;
    }
}
