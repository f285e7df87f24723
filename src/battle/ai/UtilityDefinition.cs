namespace KalnBattle.AI;

public partial class UtilityDefinition;
