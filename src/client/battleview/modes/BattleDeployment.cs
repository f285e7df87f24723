using KalnMeta;

namespace KalnClient;

/// <summary>The options for the choice of units before a battle.</summary>
/// <param name="Progression">The player's heroes.</param>
/// <param name="Heroes">The IDs of the allowed heroes, in the order in which they are proposed.</param>
/// <param name="MaxUnits">The greatest number of heroes.</param>
/// <param name="EnemyPower">The total power of the enemy's units.</param>
public sealed record BattleDeployment(IUnitProgression Progression, IReadOnlyList<string> Heroes, int MaxUnits, int EnemyPower);
