/*
 * Each shortcut gives Tween.To a getter and a setter for one property and returns the tween; only
 * localPositionFrom also writes to the object itself first.
 */
using Engine;

namespace KalnClient;

/// <summary>Shortcuts that start a tween with the default easing. With <c>isRelative</c> the end value is an offset.</summary>
public static class TweenShortcuts
{
    /// <summary>
    /// Tweens the angles as a Vector3, relative to the parent, not as a quaternion.
    /// </summary>
    public static Tween localRotationTo(this Transform transform, float duration, Vector3 endValue, bool isRelative = false) =>
        Tween.To(transform, () => transform.LocalAngles, value => transform.LocalAngles = value, endValue, duration, relative: isRelative);

    public static Tween positionTo(this Transform transform, float duration, Vector3 endValue, bool isRelative = false) =>
        Tween.To(transform, () => transform.Position, value => transform.Position = value, endValue, duration, relative: isRelative);

    public static Tween localPositionTo(this Transform transform, float duration, Vector3 endValue, bool isRelative = false) =>
        Tween.To(transform, () => transform.LocalPosition, value => transform.LocalPosition = value, endValue, duration, relative: isRelative);

    public static Tween scaleTo(this Transform transform, float duration, Vector3 endValue, bool isRelative = false) =>
        Tween.To(transform, () => transform.LocalScale, value => transform.LocalScale = value, endValue, duration, relative: isRelative);

    /// <summary>Moves the object from the value back to its present position.</summary>
    public static Tween localPositionFrom(this Transform transform, float duration, Vector3 endValue, bool isRelative = false)
    {
        // Must be read before the next line overwrites the position, or the tween would end where
        // it starts.
        var end = transform.LocalPosition;
        // From x = 10 with an endValue of 5, the object jumps to 15 if relative, otherwise to 5,
        // then runs back to 10.
        transform.LocalPosition = isRelative ? end + endValue : endValue;
        // The end is already absolute, so isRelative isn't passed on; it would be added as an
        // offset.
        return transform.localPositionTo(duration, end);
    }

    /// <summary>
    /// Writes to the given material itself, so everything that shares it changes colour.
    /// </summary>
    public static Tween colorTo(this Material material, float duration, Color endValue, string colorName)
    {
        var property = Shader.Id(colorName);
        return Tween.To(material, () => material.Get<Color>(property), value => material.Set(property, value), endValue, duration);
    }
}
