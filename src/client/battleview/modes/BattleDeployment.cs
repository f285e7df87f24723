using KalnMeta;

namespace KalnClient;

/// <summary>Lets the player choose who fights in a battle.</summary>
/// <param name="Progression">Knows the player's heroes.</param>
/// <param name="Heroes">Ids of those who may fight, in the order in which they are proposed.</param>
/// <param name="MaxUnits">How many may fight.</param>
/// <param name="EnemyPower">The summed power of the enemy's units.</param>
public sealed record BattleDeployment(IUnitProgression Progression, IReadOnlyList<string> Heroes, int MaxUnits, int EnemyPower);
