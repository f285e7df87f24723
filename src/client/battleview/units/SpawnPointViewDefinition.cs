using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The mark of a place where a unit can be deployed.</summary>
public sealed class SpawnPointViewDefinition : Behaviour
{
    public void ShowDefaultSinglePlayer() { }
    public void Show(TeamWithPlayerIndex player, SpawnpointVisibility visibility) { }
}
