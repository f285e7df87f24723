using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>
/// The board is bombarded until the end of the battle. Neighbouring units are hit at the same time. On empty tiles only some shells are shown, because all of them would take too long.
/// </summary>
[Shows(TriggeredAbilityType.EnvEndBombardment), Shows(EffectType.EnvEndBombardment)]
public sealed class EnvEndBombardmentVisuals : StyledPassiveVisuals
{
    private const int BombEveryXTiles = 5;
    private const float FallTime = 0.3f, LeastTimeBetween = 0.05f, MostTimeBetween = 0.12f;
    protected override bool Shakes => true;

    protected override IEnumerator Show()
    {
        var (left, empty) = (HitTargets.Where(IsLeft).ToList(), GetMissed());
        var struck = left.Select(PlaceOf).Where(place => place != null).Distinct().ToList();
        while (left.Count > 0)
        {
            var place = PlaceOf(left[0]);
            var burst = left.FindAll(target => target == left[0] || IsBeside(place, PlaceOf(target)));
            left.RemoveAll(burst.Contains);
            yield return Shell(place, burst);
        }
        for (var shells = (empty.Count + BombEveryXTiles - 1) / BombEveryXTiles; shells > 0 && empty.Count > 0;)
        {
            var tile = empty[Rng.Range(0, empty.Count)];
            empty.Remove(tile);
            if (struck.Exists(place => IsBeside(place, tile))) continue;
            shells--;
            yield return Shell(tile, []);
        }

        bool IsBeside(IBoardElementView? place, IBoardElementView? other) => place != null && other != null && Utils.Board.Geometry.GetDistance(place, other) <= 1;
    }

    /// <summary>Drops a shell, and ends when the next one can follow.</summary>
    private IEnumerator Shell(IBoardElementView? place, List<GroupMessage> burst)
    {
        Utils.Flow.Wait.StartManagedCoroutine(Fall());
        return Utils.Flow.Wait.WaitForSeconds(Rng.Range(LeastTimeBetween, MostTimeBetween));

        IEnumerator Fall()
        {
            ShowAt(place, "shell");
            yield return Utils.Flow.Wait.WaitForSeconds(FallTime);
            Crash(place, 0.85f);
            foreach (var target in burst) Strike(target, "burst", 0.8f);
        }
    }
}
