/*
 * Counts frames in OnFrame and writes the count to a label about once a second, with the process's
 * memory. Enabling starts the Print loop and disabling stops it; both share _frames, which Print
 * resets before each wait.
 */
using System.Collections;
using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows the number of frames in the last second, for developers.</summary>
public sealed class FPSDisplay : Behaviour
{
    /// <summary>
    /// 28 frames or more are green, 25 to 27 yellow, fewer red.
    /// </summary>
    private const int Slow = 28, Critical = 25;

    /// <summary>The position below the headers of pages and the mark for developers' changes.</summary>
    private const float Top = -200;

    private TextLabel _fpsText = null!;
    private Routine? _fpsCoroutine;
    private int _frames;

    internal static FPSDisplay Create(EngineObject parent)
    {
        var text = Text("", "body", parent, Align.UpperRight, -20, Top, 320, 40, Align.MiddleRight);
        var it = text.SceneObject.Add<FPSDisplay>();
        // Print first touches the label after its wait, so it can be set after Add.
        it._fpsText = text;
        return it;
    }

    public void StopPrintingFps() => Stop(_fpsCoroutine);

    protected override void OnFrame() => _frames++;
    protected override void OnDisabled() => StopPrintingFps();

    protected override void OnEnabled()
    {
        // Two loops at once would reset each other's count.
        StopPrintingFps();
        _fpsCoroutine = Run(Print());
    }

    private IEnumerator Print()
    {
        while (true)
        {
            _frames = 0;
            yield return new WaitSeconds(1, realTime: true);
            // The shift turns bytes into units of 1,048,576.
            _fpsText.Text = $"FPS: {_frames}  <color=#{DebugInfoManager.Yellow}>{Environment.WorkingSet >> 20} MB</color>";
            _fpsText.Color = Theme.Color(_frames < Critical ? DebugInfoManager.Red : _frames < Slow ? DebugInfoManager.Yellow : DebugInfoManager.Green);
        }
    }
}
