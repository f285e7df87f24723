using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;

namespace Kaln;

/// <summary>Battles of the campaigns one after the other, played by the computer; tells what each one costs the machine.</summary>
sealed class BattleRow(ContentBattleSource source, int first, int count, int seed, BattleSpeed speed)
{
    int played, frames;
    long last;
    double longest, mostWork, sum;
    TimeSpan work;
    bool isOver;

    public void Start(World world)
    {
        world.FrameEnded += () => EndFrame(world);
        Open();
    }

    void Open()
    {
        var number = (first + played - 1) % source.Count + 1;
        BattleScene.Open(source.Create(number, new MersenneTwister(seed + played), PlayerType.Human), seed + played, speed: null, autoPlay: true, _ => isOver = true);
        Globals.Get().settings.SetGameSpeed(speed);
        (isOver, frames, longest, mostWork, sum) = (false, 0, 0, 0, 0);
    }

    void EndFrame(World world)
    {
        var time = last == 0 ? 0 : System.Diagnostics.Stopwatch.GetElapsedTime(last).TotalMilliseconds;
        var worked = (ThreadWork.Time - work).TotalMilliseconds;
        // The first frame opens the battle, behind a title or a curtain.
        if (frames++ > 0) (longest, mostWork, sum) = (Math.Max(longest, time), Math.Max(mostWork, worked), sum + time);
        if (isOver)
        {
            Console.WriteLine($"battle {(first + played - 1) % source.Count + 1}: {frames} frames of {sum / Math.Max(1, frames - 1):0.0} ms, the longest {longest:0}, at most {mostWork:0} of work on the game's thread; the process holds {Environment.WorkingSet >> 20} MB, {GC.GetTotalMemory(false) >> 20} of them objects");
            if (++played == count) world.Quit();
            else
            {
                BattleScene.Clear();
                Open();
            }
        }
        (last, work) = (System.Diagnostics.Stopwatch.GetTimestamp(), ThreadWork.Time);
    }
}
