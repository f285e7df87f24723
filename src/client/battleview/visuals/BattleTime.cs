using System.Collections;
using Engine;
using KalnCore;

namespace KalnClient;

/// <summary>The clock of all movements in a battle. It stops while the battle is paused, but menus continue.</summary>
public static class BattleTime
{
    private static float _timeScale = 1;

    public static float TimeScale => _timeScale;
    public static float DeltaTime => Clock.Delta * _timeScale;
    public static float SmoothDeltaTime => Clock.SmoothDelta * _timeScale;

    public static void SetTimeScale(float value)
    {
        if (value == _timeScale) return;
        KalnViewLogger.AddBreadcrumb(LogTopic.BattleVisuals, "Set battle time scale: {0}", value);
        _timeScale = value;
    }

    public static IEnumerator WaitForSeconds(float seconds)
    {
        for (var left = seconds; left > 0; left -= DeltaTime) yield return null;
    }
}
