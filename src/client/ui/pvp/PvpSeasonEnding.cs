/*
 * Fills the arena page between two seasons with a title and a countdown. Create builds the view
 * under a parent, and Show hides it or fills it, depending on whether a season is running.
 */
using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows between two seasons when the next one begins.</summary>
public sealed class PvpSeasonEnding : Behaviour
{
    private TextLabel _title = null!;
    private Countdown _clock = null!;

    public static PvpSeasonEnding Create(EngineObject parent)
    {
        var stack = Stack(parent, 20);
        (stack.ChildAlignment, stack.Padding) = (Align.UpperCenter, new(0, 0, 60, 0));
        var it = stack.SceneObject.Add<PvpSeasonEnding>();
        var sign = Row(stack);
        sign.ChildAlignment = Align.MiddleCenter;
        Thing("trophy", "gold", sign, Align.MiddleCenter, 0, 0, 240).Flow();
        it._title = Text("", "title.center", stack);
        it._clock = Countdown.On(Text("", "body.center", stack));
        return it;
    }

    /// <param name="isRunning">Whether a season is running. The view is hidden then.</param>
    public void Show(bool isRunning, ISeason? season, ITimeSource timeSource)
    {
        SceneObject.SetActive(!isRunning);
        // A running season ends the work here, so the title and the clock keep their old content
        // while hidden.
        if (isRunning) return;
        _title.Say("UI/GameMode_Screen_Pvp_SeasonEnding", ("SEASON_NUMBER", season?.GetSeasonNumber() ?? 0));
        // The clock counts to one second after the start: for a start at 12:00:00 it aims at
        // 12:00:01. Without a season it gets null as its target, and the title above shows number
        // 0.
        _clock.Show(season?.GetNextSeasonStartOn().AddSeconds(1), timeSource, KalnLocalization.Ui.Pvp_SeasonEndingClock);
    }
}
