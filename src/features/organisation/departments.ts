/** A person in a list by departments. */
export interface Member {
  ID: number
  Name: string
}

export interface Department {
  Name: string
  user_data?: Member[]
}
