/*
 * Small helpers on engine types that the UI code shares: posing and playing clips and timelines,
 * screen rectangles, scrolling, tweens and keyboard queries. They keep no state of their own and
 * work straight on the object they are given. ScrollVerticallyTo builds on OnScreen and SetY
 * serves the other scroll methods, while the key helpers go through IsKeyboardAllowed.
 */
using Engine;

namespace KalnClient;

public static class AnimationExtensions
{
    /// <summary>Shows the first frame of the clip.</summary>
    public static void SampleFirstFrameAndStop(this ClipPlayer animation)
    {
        // The player is enabled only while the frame is taken and then gets its former state back,
        // so one that was disabled ends up disabled again.
        var wasEnabled = animation.Enabled;
        animation.Enabled = true;
        animation.Stop();
        animation.Play();
        // Play only starts the clip; Sample applies its pose at once instead of with the next
        // frame. The Stop before it makes the clip begin at its start.
        animation.Sample();
        animation.Stop();
        animation.Enabled = wasEnabled;
    }

    /// <summary>Goes on from where the clip is, also after it was played backwards.</summary>
    public static void PlayForward(this ClipPlayer animation)
    {
        // Without a clip, or without a state under the clip's name, nothing happens.
        if (animation.Clip is not { } clip || animation[clip.Name] is not { } state) return;
        // Whoever is told again at the end stays there.
        state.NormalizedTime = MathF.Max(state.NormalizedTime, 0);
        // The sign of the speed decides the direction, so it has to be set anew here after
        // PlayBackward has left it at -1.
        state.Speed = 1;
        animation.Play();
    }

    /// <inheritdoc cref="PlayForward"/>
    public static void PlayBackward(this ClipPlayer animation)
    {
        if (animation.Clip is not { } clip || animation[clip.Name] is not { } state) return;
        // A time past the end is brought back to the last frame, so that going backwards is seen
        // at once: 1.4 becomes 1, while 0.3 stays 0.3.
        state.NormalizedTime = MathF.Min(state.NormalizedTime, 1);
        state.Speed = -1;
        animation.Play();
    }
}

public static class TimelineExtensions
{
    public static void EvaluateLastFrameAndStop(this TimelinePlayer timeline) => EvaluateAndStop(timeline, timeline.Duration);
    public static void EvaluateFirstFrameAndStop(this TimelinePlayer timeline) => EvaluateAndStop(timeline, 0);

    /// <summary>
    /// The time has to be set before Evaluate, which applies the state of the timeline at that
    /// time. Stop comes last, so that it does not play on from there.
    /// </summary>
    private static void EvaluateAndStop(TimelinePlayer timeline, double time)
    {
        timeline.Time = time;
        timeline.Evaluate();
        timeline.Stop();
    }
}

public static partial class ImageExtensions
{
    private const string DefaultShader = "UI/Default";

    public static bool IsUsingDefaultMaterial(this Image image) => HasDefaultMaterial(image);
    public static bool IsUsingDefaultMaterial(this RawImage rawImage) => HasDefaultMaterial(rawImage);

    /// <summary>
    /// A graphic without a material counts as default. Otherwise only the name of the shader
    /// decides, so a separate material with the same shader counts too.
    /// </summary>
    private static bool HasDefaultMaterial(Graphic graphic) => graphic.Material == null || graphic.Material.Shader.Name == DefaultShader;
}

public static class RectExtensions
{
    /// <summary>Where something on a canvas over everything is seen, in pixels from the lower left corner.</summary>
    public static Rect OnScreen(this RectTransform it)
    {
        // Inactive parents are searched as well. An object with no canvas above it makes this
        // throw.
        var canvas = it.SceneObject.GetInParents<Canvas>(true)!.Root;
        var corners = new Vector3[4];
        it.WorldCorners(corners);
        // Corners 0 and 2 are the lower left and the upper right, which describe the whole
        // rectangle as long as it is not rotated.
        return Rect.MinMax(Pixel(corners[0]), Pixel(corners[2]));

        // The origin of the root canvas is taken as the middle of the screen, hence the added half
        // display. On 1920 by 1080 with a scale factor of 2, the local point (100, -50) becomes
        // (200 + 960, -100 + 540) = (1160, 440).
        Vector2 Pixel(Vector3 corner) => canvas.Transform.ToLocal(corner) is var at ? new Vector2(at.X, at.Y) * canvas.ScaleFactor + Display.Size / 2 : default;
    }

    /// <summary>Grown on every side.</summary>
    public static Rect Expand(this Rect rect, float expand) => new(rect.X - expand, rect.Y - expand, rect.Width + 2 * expand, rect.Height + 2 * expand);
}

public static class Vector2Extensions
{
    public static Vector2 SetY(this Vector2 vector, float y) => vector with { Y = y };
    public static Vector2 AddY(this Vector2 vector, float yToAdd) => vector with { Y = vector.Y + yToAdd };
}

public static class ComponentExtensions
{
    /// <summary>On the component's own object or the nearest one above it that has one.</summary>
    public static T? GetComponentInParentsIncludingInactive<T>(this Component? component) where T : class =>
        component == null ? null : component.GetInParents<T>(inactive: true);
}

public static class ObjectExtensions
{
    /// <summary>Makes <c>?.</c> and <c>??</c> treat a destroyed object as missing.</summary>
    public static T? NullIfDestroyed<T>(this T? t) where T : EngineObject => t == null ? null : t;
}

public static partial class ScrollRectExtensions
{
    private const float Seconds = 0.5f;

    public static void ScrollToTop(this ScrollRect scrollRect)
    {
        // Written only when the view is not at the top yet, so a repeated call changes nothing.
        if (scrollRect.NormalizedPosition.Y != 1) scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(1);
    }

    public static void ScrollToBottom(this ScrollRect scrollRect) => scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(0);

    /// <summary>Brings what lies anywhere in the content to the top, or to the middle, as far as there is enough around it.</summary>
    public static void ScrollVerticallyTo(this ScrollRect scrollRect, RectTransform place, bool toMiddle = false)
    {
        // Pending layout is done first, because the sizes and corners read below would otherwise
        // still be the old ones.
        Canvas.LayoutAll();
        var (view, content) = (scrollRect.RectTransform, scrollRect.Content);
        // How far the content can move. If it fits into the view there is nothing to scroll, and
        // the division by room below is never reached with zero.
        var room = content.Rect.Height - view.Rect.Height;
        if (room <= 0) return;
        // The distance from the top of the content to the top of the place, measured in pixels and
        // turned into the content's own units. With content 2000 high that is seen 1000 pixels
        // high, 300 pixels become 600; in a view of 500 the room is 1500 and the position 1 - 600
        // / 1500 = 0.6.
        var below = (content.OnScreen().Max.Y - place.OnScreen().Max.Y) / content.OnScreen().Height * content.Rect.Height;
        // Leaves half of the free height above the place. In a view of 500, a place 100 high takes
        // 200 off the distance.
        if (toMiddle) below -= (view.Rect.Height - place.Rect.Height) / 2;
        // The clamp holds places near either end at that end. The horizontal position is set to 0
        // as well.
        scrollRect.NormalizedPosition = new(0, 1 - Math.Clamp(below / room, 0, 1));
    }

    /// <param name="normalizedPosition">1 is the top.</param>
    public static void ScrollVerticallyToNormalizedPositionAnimated(this ScrollRect scrollRect, float normalizedPosition) => Tween.To(
        scrollRect, () => scrollRect.NormalizedPosition.Y, y => scrollRect.NormalizedPosition = scrollRect.NormalizedPosition.SetY(y), normalizedPosition,
        Seconds, Ease.ExpoOut);
}

/// <summary>Each starts a tween with the default easing. With <c>isRelative</c> the end value is an offset.</summary>
public static class TweenShortcuts
{
    public static Tween localRotationTo(this Transform transform, float duration, Vector3 endValue, bool isRelative = false) =>
        Tween.To(transform, () => transform.LocalAngles, value => transform.LocalAngles = value, endValue, duration, relative: isRelative);

    public static Tween positionTo(this Transform transform, float duration, Vector3 endValue, bool isRelative = false) =>
        Tween.To(transform, () => transform.Position, value => transform.Position = value, endValue, duration, relative: isRelative);

    public static Tween localPositionTo(this Transform transform, float duration, Vector3 endValue, bool isRelative = false) =>
        Tween.To(transform, () => transform.LocalPosition, value => transform.LocalPosition = value, endValue, duration, relative: isRelative);

    public static Tween scaleTo(this Transform transform, float duration, Vector3 endValue, bool isRelative = false) =>
        Tween.To(transform, () => transform.LocalScale, value => transform.LocalScale = value, endValue, duration, relative: isRelative);

    /// <summary>From the value back to where the object is now.</summary>
    public static Tween localPositionFrom(this Transform transform, float duration, Vector3 endValue, bool isRelative = false)
    {
        // The present position has to be read before the jump, since it is where the tween ends.
        // From (5, 0, 0), a relative value of (0, 10, 0) starts at (5, 10, 0) and returns to (5,
        // 0, 0).
        var end = transform.LocalPosition;
        transform.LocalPosition = isRelative ? end + endValue : endValue;
        return transform.localPositionTo(duration, end);
    }

    public static Tween colorTo(this Material material, float duration, Color endValue, string colorName)
    {
        // Looked up once, so that the getter and setter of the tween use the id and not the name
        // on each step.
        var property = Shader.Id(colorName);
        return Tween.To(material, () => material.Get<Color>(property), value => material.Set(property, value), endValue, duration);
    }
}

public static class KeyboardInputUtil
{
    /// <summary>
    /// Decides for GetKey, GetKeyDown and GetKeyUp, which answer false on other systems without
    /// asking the device. BackButtonDown does not go through it.
    /// </summary>
    public static bool IsKeyboardAllowed() => OperatingSystem.IsWindows() || OperatingSystem.IsMacOS() || OperatingSystem.IsLinux();

    /// <summary>The back button of a device counts as this key, so it works everywhere.</summary>
    public static bool BackButtonDown() => Devices.KeyPressed(Key.Escape);

    /// <summary>
    /// The command keys count as control, so shortcuts work with either.
    /// </summary>
    public static bool ControlActive() =>
        GetKey(Key.LeftControl) || GetKey(Key.RightControl) || GetKey(Key.LeftCommand) || GetKey(Key.RightCommand);

    public static bool ShiftActive() => GetKey(Key.LeftShift) || GetKey(Key.RightShift);
    public static bool GetKey(Key keyCode) => IsKeyboardAllowed() && Devices.KeyHeld(keyCode);
    public static bool GetKeyDown(Key keyCode) => IsKeyboardAllowed() && Devices.KeyPressed(keyCode);
    public static bool GetKeyUp(Key keyCode) => IsKeyboardAllowed() && Devices.KeyReleased(keyCode);
}
