using KalnCore;

namespace KalnMeta;

/// <summary>What a battle mode remembers from the start of a battle to its end.</summary>
public class TempBattleData
{
    /// <summary>On the client's clock.</summary>
    public DateTime BattleStartTime;
    public int BattleId;
    public int LineupIndex;
    public List<HeroDetailDto>? Units;
    public HeroDetailDto? MachineOfWar;

    public void SetBattleStartTime() => BattleStartTime = TimeManager.CurrentClientTimeUtc();

    /// <summary>Milliseconds; negative when the clock went back.</summary>
    public long GetBattleDuration() => (long)(TimeManager.CurrentClientTimeUtc() - BattleStartTime).TotalMilliseconds;
}
