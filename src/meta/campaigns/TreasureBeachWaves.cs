namespace KalnMeta;

/// <param name="ConfigUnitId">As the configuration names it.</param>
public sealed record TreasureBeachEnemyModel(string ConfigUnitId, IUnitModel Model);

/// <summary>Enemies that come together.</summary>
public interface ITreasureBeachWaveModel
{
    List<TreasureBeachEnemyModel> Enemies { get; }
}
