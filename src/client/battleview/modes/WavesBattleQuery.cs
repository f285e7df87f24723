using KalnMeta;

namespace KalnClient;

/// <summary>Which waves have come, and who of them the player has already seen die.</summary>
public sealed partial class WavesBattleQuery
{
    public delegate int PointsPerUnit(int waveIndex, BattleSetWaveConfigDto waveConfigDto, string unitIdMightIncludeLevel, IUnitModel enemy);

    /// <summary>Equal enemies of one wave.</summary>
    public struct GroupedEnemy
    {
        public IUnitModel UnitModel;
        public int InitialAmount;
        public int RemainingAmount;
    }
}
