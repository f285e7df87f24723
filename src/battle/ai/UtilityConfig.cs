namespace KalnBattle.AI;

public partial class UtilityConfig;
