/*
 * Plays the arrival of new units by rocket after the caster has crashed. Show collects the AddUnit
 * groups still to be executed, sorts them by column from high to low and starts one Bring for each
 * at short intervals. The field _flyingRockets is shared between them: Bring raises and lowers it,
 * and Show ends when it is back at 0.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>A ship passes over the wreck. Each of its rockets brings a new unit, from right to left.</summary>
[Shows(TriggeredAbilityType.UnbridledCarnage, TriggeredAbilityType.UnbridledCarnageReworked)]
public sealed class UnbridledCarnageVisuals : StyledPassiveVisuals
{
    private const float RocketStaggerDelay = 0.2f, TimeBetweenRocketAndImpact = 0.5f;
    private int _flyingRockets;

    protected override IEnumerator Show()
    {
        var arrivals = RootGroup.GetGroupMessagesRecursively(GroupType.AddUnit).Where(group => !group.WasExecuted && IsOwn(group))
            .Select(group => (Group: group, Tile: Utils.Board.Tiles.GetSpawnTile(group))).OrderByDescending(it => it.Tile?.VisualPosition.Column).ToList();
        if (arrivals.Count == 0) yield break;
        Crash(Caster);
        if (arrivals[0].Tile is { } first) Utils.Flow.Wait.StartManagedCoroutine(PassOver(first.Position, "ship"));
        // The field outlives a single run of Show, so the count is set anew.
        _flyingRockets = 0;
        foreach (var (group, tile) in arrivals)
        {
            Utils.Flow.Wait.StartManagedCoroutine(Bring(group, tile));
            yield return Utils.Flow.Wait.WaitForSeconds(RocketStaggerDelay);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => _flyingRockets > 0);
    }

    private IEnumerator Bring(GroupMessage group, TileView? tile)
    {
        _flyingRockets++;
        ShowThing("rocket", tile, Gesture.Fall);
        yield return Utils.Flow.Wait.WaitForSeconds(TimeBetweenRocketAndImpact);
        Crash(tile);
        // Executed after the impact, so that the unit appears out of the crash and not under a
        // falling rocket.
        Utils.Flow.Execute.ExecuteMessage(group);
        _flyingRockets--;
    }
}
