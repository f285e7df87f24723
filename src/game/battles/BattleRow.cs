using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;

namespace Kaln;

/// <summary>Lets the computer play battles of the campaigns one after the other in a window, and tells how much work each one is for the machine.</summary>
internal sealed class BattleRow(ContentBattleSource source, int first, int count, int seed, BattleSpeed speed)
{
    private int _played, _frames;
    private long _last;
    private double _longest, _mostWork, _sum;
    private TimeSpan _work;
    private bool _isOver;

    public void Start(World world)
    {
        world.FrameEnded += () => EndFrame(world);
        Open();
    }

    private void Open()
    {
        var number = (first + _played - 1) % source.Count + 1;
        BattleScene.Open(source.Create(number, new MersenneTwister(seed + _played), PlayerType.Human), seed + _played, speed: null, autoPlay: true, _ => _isOver = true);
        Globals.Get().settings.SetGameSpeed(speed);
        (_isOver, _frames, _longest, _mostWork, _sum) = (false, 0, 0, 0, 0);
    }

    private void EndFrame(World world)
    {
        var time = _last == 0 ? 0 : System.Diagnostics.Stopwatch.GetElapsedTime(_last).TotalMilliseconds;
        var worked = (ThreadWork.Time - _work).TotalMilliseconds;
        // The first frame opens the battle behind a title or curtain and does not count.
        if (_frames++ > 0) (_longest, _mostWork, _sum) = (Math.Max(_longest, time), Math.Max(_mostWork, worked), _sum + time);
        if (_isOver)
        {
            Console.WriteLine($"battle {(first + _played - 1) % source.Count + 1}: {_frames} frames of {_sum / Math.Max(1, _frames - 1):0.0} ms, the longest {_longest:0}, at most {_mostWork:0} of work on the game's thread; the process holds {Environment.WorkingSet >> 20} MB, {GC.GetTotalMemory(false) >> 20} of them objects");
            if (++_played == count) world.Quit();
            else
            {
                BattleScene.Clear();
                Open();
            }
        }
        (_last, _work) = (System.Diagnostics.Stopwatch.GetTimestamp(), ThreadWork.Time);
    }
}
