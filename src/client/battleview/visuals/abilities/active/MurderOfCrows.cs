using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>A crow for each hit crosses the board, all of them at the same time, each through its target.</summary>
[Shows(ActiveAbilityType.MurderOfCrows)]
public sealed class MurderOfCrowsVisuals : StyledAbilityVisuals
{
    private const float Flight = 1.3f, Height = 1.6f, HeightOfEdge = 10, BeyondEdge = 3;

    protected override IEnumerator Show()
    {
        var flying = 0;
        foreach (var target in HitTargets.Where(IsLeft).ToArray())
        {
            if (PlaceOf(target) is not { } place || Caster == null) continue;
            var at = place.Position + new Vector3(0, Height, 0);
            var (start, end) = (Edge(0), Edge(1));
            var body = Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Fly), start, Turn.Towards(at - start), true, this.Closeness);
            var crow = new SceneObject("Crow").Add<MurderOfCrowsBird>();
            (crow.birdTransform, crow.Time, crow.WaypointSpacing, crow.TargetReachedThreshold) = (body.Transform, Flight, 4, 1.3f);
            crow.SetTarget(at, start, end);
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
        }
        // If the battle ends during the flight, no further hits arrive, so the wait is limited.
        for (var left = Flight; flying > 0 && left > 0; left -= BattleTime.DeltaTime) yield return null;

        Vector3 Edge(float side) => Views.GetBoardWorldPoint(new(side, Engine.Rng.Range(0f, 1f)), HeightOfEdge, BeyondEdge);
    }
}
