using KalnCore;

namespace KalnBattle.AI;

/// <summary>How the computer uses each ability.</summary>
public partial class PlaybookDatabase
{
    public PlaybookDatabase(
        IBattleQuery query, IMatchState state, DSLFactory dsl, IPseudoRNG random, IKalnLogger logger, IAbilitiesDatabase abilitiesDatabase,
        IUtilitiesDatabase utilitiesDatabase, IPathfinders pathfinders, IDamageCalculations damageCalculation) { }
}
