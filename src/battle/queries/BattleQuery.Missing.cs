#nullable disable annotations // units and tiles may be absent, in questions and in answers
using System.Runtime.CompilerServices;
using KalnCore;

namespace KalnBattle;

// Not built yet: weapons and melee, predictions, targets, healing and auras. Whoever builds one deletes its line.
public partial class BattleQuery
{

    private static NotSupportedException Missing([CallerMemberName] string name = "") => new($"{name} is not built yet");
}
