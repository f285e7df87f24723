namespace KalnBattle.AI;

public partial class PlaybookDatabase;
