using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The pilot leaves the machine in a high arc and lands with a parachute. The wreck stays where it was.</summary>
[Shows(TriggeredAbilityType.EjectEject)]
public sealed class EjectEjectVisuals : StyledPassiveVisuals
{
    private const float FlightTime = 1.2f, Height = 9, AbovePilot = 5.4f, Size = 1.3f, PilotSize = 0.72f;

    protected override bool IsAlwaysSeen => GetGroupMessage(GroupType.EjectEject) != null;

    protected override IEnumerator Show()
    {
        if (OwnMoves() is not { Count: > 0 } moves || Caster.IsNullOrDisposed()) yield break;
        ShowAt(Caster, "crash", 0.9f);
        var (start, end, tiles) = (Caster.Position, EndOf(Caster, moves), Views.GetTileViews(moves[^1].ParseUnitFeetTileIds()));
        PewPewSharedVisuals.Of(Caster)?.Resize(PilotSize);
        // The timeline of his attacks was made for the machine.
        Caster.SetPreventAttackTimeline(true);
        // The pilot's old tile has to be free for the wreck.
        foreach (var step in moves) step.SetExecuted();
        Caster.UpdateCurrentFeetTiles(tiles, logically: true, updatePosition: false, playTileSounds: false);
        Utils.Flow.Wait.StartManagedCoroutine(Summon(Arrival.Growing));
        var canopy = Utils.Effects.Instantiate.CreateObject(AbilityArt.Thing(Thing, Element, Gesture.Fly), start, Turn.About(Vector3.UnitX, -90), true, Size * this.Closeness);
        try
        {
            yield return AbilityVisualsUtils.MoveActions.Over(FlightTime, share =>
            {
                if (Caster.IsNullOrDisposed()) return;
                // The way up is quick, and the way down slow.
                var height = share < 0.25f ? MathF.Sin(share * 2 * MathF.PI) : (1 - share) / 0.75f;
                Caster.UpdatePosition(Vector3.Lerp(start, end, share) + new Vector3(0, height * Height, 0));
                canopy.Transform.Position = Caster.Position + new Vector3(0, AbovePilot, 0);
                canopy.Transform.LocalScale = new(Size * this.Closeness * float.Clamp(share * 5 - 0.5f, 0.01f, 1));
            });
        }
        finally
        {
            EffectPool.Release(canopy);
        }
        Arrive(Caster, moves);
        ShowAt(Caster, "dust");
    }
}
