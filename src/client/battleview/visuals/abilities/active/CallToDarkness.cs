using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>Darkness spreads after the first hit. It harms all units in it, and a new unit comes out of it.</summary>
[Shows(ActiveAbilityType.CallToDarkness)]
public sealed class CallToDarknessVisuals : StyledAbilityVisuals
{
    protected override string SoundName => "curse";

    protected override IEnumerator Show()
    {
        if (HitTargets.Count > 0)
        {
            ShowThing(PlaceOf(HitTargets[0]), Gesture.Sink, 0.6f);
            Strike(HitTargets[0], "shadow", 1.1f);
        }
        ShowAt(Caster, "dusk");
        // The lights start before the darkness has spread.
        Utils.Flow.Wait.StartManagedCoroutine(this.Send(
            [.. RootGroup.GetGroupMessagesRecursively(GroupType.AddUnit).Select(Utils.Board.Tiles.GetSpawnTile).OfType<TileView>().Select(tile => ((IBoardElementView)tile, "shadow"))], Element));
        foreach (var tile in GetEffectRefreshingTiles(EffectType.Darkness))
        {
            ShowAt(tile, "shadow", 1.2f);
            PlayGround(tile);
        }
        yield return Utils.Flow.Wait.WaitForSeconds(0.25f);
        foreach (var target in HitTargets.ToArray()) Strike(target, "shadow");
        yield return Utils.Flow.Wait.WaitForManagedCoroutines();
        yield return Summon();
    }
}
