namespace KalnBattle;

public class ValidTargets;
