using System.Collections;
using System.Reflection;
using Engine;

namespace KalnClient.Tests;

/// <summary>What a battle has for eyes and ears, in a test that has neither a window nor sounds.</summary>
internal static class BattleSenses
{
    private const BindingFlags Hidden = BindingFlags.Instance | BindingFlags.NonPublic;

    /// <summary>What is shown only in a window, such as shields and the signs of what lasts, is shown as long as they are open. Nothing is drawn.</summary>
    /// <remarks>A battle that opens meanwhile would be made ready for a window.</remarks>
    public static bool AreEyesOpen
    {
        set
        {
            var hand = typeof(Camera).GetNestedType("Hand", BindingFlags.NonPublic)!;
            var current = typeof(Camera).Assembly.GetType("Engine.PerWorld`1")!.MakeGenericType(hand).GetProperty("Current")!.GetValue(null);
            hand.GetField("Render")!.SetValue(current, value ? (Action<Camera, Shader?>)((_, _) => { }) : null);
        }
    }

    /// <summary>Whatever begins to sound from now on, without its bank.</summary>
    /// <returns>Takes what has come since the last call.</returns>
    public static Func<List<string>> Listen()
    {
        // One that is never ready keeps all that it is asked for.
        var player = SoundPlayer.Instance!;
        var ears = player.SceneObject.Add<WwiseSoundManager>();
        typeof(SoundPlayer).GetField("_wwiseSoundManager", Hidden)!.SetValue(player, ears);
        var heard = (IList)typeof(WwiseSoundManager).GetField("_queuedEvents", Hidden)!.GetValue(ears)!;
        return () =>
        {
            List<string> names = [.. heard.Cast<object>().Select(it => (string)it.GetType().GetProperty("WEvent")!.GetValue(it)!)];
            heard.Clear();
            return names;
        };
    }
}
