/*
 * Creates tweens of scale and rotation that advance by the battle's scaled frame time, because
 * each one passes through OnBattleTime before it is returned.
 */
using Engine;

namespace KalnClient;

public static class BattleTweenExtensions
{
    /// <summary>Stops the tween while the battle is paused.</summary>
    public static Tween OnBattleTime(this Tween tween)
    {
        // The delegate reads the time scale whenever it is called, so a change also reaches tweens
        // that are already running.
        tween.Delta = static () => BattleTime.DeltaTime;
        return tween;
    }

    public static Tween scaleTo(this Transform transform, float duration, float endValue, bool isRelative = false) =>
        transform.scaleTo(duration, new Vector3(endValue), isRelative).OnBattleTime();

    /// <param name="endValue">In degrees.</param>
    public static Tween rotationTo(this Transform transform, float duration, Vector3 endValue, bool isRelative = false) =>
        Tween.To(transform, () => transform.Rotation, value => transform.Rotation = value, Turn.By(endValue), duration, relative: isRelative).OnBattleTime();
}
